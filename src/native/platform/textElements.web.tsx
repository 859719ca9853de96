import {Text, TextInput, type TextStyle} from 'react-native';

type Drawn = {render: (props: {style?: unknown}, ref: unknown) => React.ReactNode};
const elements = {Text, TextInput} as unknown as Record<'Text' | 'TextInput', Drawn>;

/** Draws every text element or text input of the app, those of libraries included, with a style under their own. */
export function setBaseStyle(element: 'Text' | 'TextInput', base: TextStyle) {
  const {render} = elements[element];
  elements[element].render = (props, ref) => render({...props, style: [base, props.style]}, ref);
}
