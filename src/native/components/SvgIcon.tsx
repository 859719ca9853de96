import {memo} from 'react';
import {parse, SvgAst, type JsxAST} from 'react-native-svg';
import drawings from '@/assets/drawings.json';
import {IconFontGlyph} from './IconFontGlyph';

type DrawingName = keyof typeof drawings;

export const drawingNames = Object.keys(drawings) as DrawingName[];

/** These drawings always have their original size. `width` and `height` are ignored. */
const OWN_SIZE = new Set<string>([
  'Online',
  'DND',
  'Selected',
  'Unselected',
  'Logout',
  'Specific',
  'ZoomIcon',
  'TableGrid',
  'TableKanbon',
  'TableForm',
  'TableMeta',
  'FAQCollection',
  'DocMetaGreen',
  'DocPage',
  'GreyDoc',
  'GreyTable',
  'GreyTask',
  'GroupIcon',
  'FAQ_black',
] satisfies DrawingName[]);

const parsed = new Map<string, JsxAST | null>();

/** Returns a drawing. Each is parsed only once, when it is first needed. */
function drawing(name: string): JsxAST | null {
  if (!parsed.has(name)) {
    parsed.set(name, Object.hasOwn(drawings, name) ? parse(drawings[name as DrawingName]) : null);
  }
  return parsed.get(name) ?? null;
}

interface Props {
  /** The name of a drawing, or of a character in the icon font. */
  name?: string;
  width?: number;
  height?: number;
  /** Only single-coloured drawings use this. */
  color?: string;
}

/**
 * Shows one of the app's drawings. If there is none with this name, shows the character with this name from
 * the icon font, in its default size and colour.
 */
export const SvgIcon = memo(function SvgIcon({name = '', width, height, color = 'black'}: Props) {
  const ast = drawing(name);
  if (!ast) return <IconFontGlyph name={name} />;
  const size = OWN_SIZE.has(name) ? {} : {...(width && {width}), ...(height && {height})};
  return <SvgAst ast={ast} override={{...size, color}} />;
});
