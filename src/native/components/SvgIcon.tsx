import {memo} from 'react';
import {parse, SvgAst, type JsxAST} from 'react-native-svg';
import drawings from '@/assets/drawings.json';
import {IconFontGlyph} from './IconFontGlyph';

type DrawingName = keyof typeof drawings;

export const drawingNames = Object.keys(drawings) as DrawingName[];

/** These are drawn at the size of their artwork, whatever the caller asks. */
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

/** Each drawing is read once, when it is first shown. */
function drawing(name: string): JsxAST | null {
  if (!parsed.has(name)) {
    parsed.set(name, Object.hasOwn(drawings, name) ? parse(drawings[name as DrawingName]) : null);
  }
  return parsed.get(name) ?? null;
}

interface Props {
  /** Name of a drawing, or of a glyph of the icon font. */
  name?: string;
  width?: number;
  height?: number;
  /** Taken by the drawings that are made of one colour. */
  color?: string;
}

/** One of the app's drawings. A glyph named in its place comes in the glyph's own size and colour. */
export const SvgIcon = memo(function SvgIcon({name = '', width, height, color = 'black'}: Props) {
  const ast = drawing(name);
  if (!ast) return <IconFontGlyph name={name} />;
  const size = OWN_SIZE.has(name) ? {} : {...(width && {width}), ...(height && {height})};
  return <SvgAst ast={ast} override={{...size, color}} />;
});
