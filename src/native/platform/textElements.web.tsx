import {isValidElement} from 'react';
import {Text, TextInput, type TextStyle} from 'react-native';

interface Props {
  style?: unknown;
  numberOfLines?: number;
  children?: unknown;
}
type Drawn = {render: (props: Props, ref: unknown) => React.ReactNode};
const elements = {Text, TextInput} as unknown as Record<'Text' | 'TextInput', Drawn>;

/**
 * A browser cuts one line where the box ends, which for Arabic behind a Latin name is where the text begins. As the first
 * of several lines it ends where reading ends.
 */
const cutAtEnd = {
  display: '-webkit-box',
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: 1,
  whiteSpace: 'pre-wrap',
};
/** A word that is longer than its row gives way, as on phones, and pushes nothing out. */
const breakingWords = {overflowWrap: 'anywhere'};
/** Also in parts of their own, such as a marked word. */
function isReadLeftwards(content: unknown): boolean {
  if (typeof content === 'string') return /[\u0590-\u08ff]/.test(content);
  if (Array.isArray(content)) return content.some(isReadLeftwards);
  return isValidElement<Props>(content) && isReadLeftwards(content.props.children);
}

/** Draws every text element or text input of the app, those of libraries included, with a style under their own. */
export function setBaseStyle(element: 'Text' | 'TextInput', base: TextStyle) {
  const {render} = elements[element];
  elements[element].render = (props, ref) => {
    const isCut = props.numberOfLines === 1 && isReadLeftwards(props.children);
    return render({...props, style: [breakingWords, base, props.style, isCut && cutAtEnd]}, ref);
  };
}
