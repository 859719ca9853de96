import {StyleSheet} from 'react-native';
import {configure, render, screen} from '@testing-library/react-native';
import {Icon} from './Icon';
import {iconFontGlyphs} from './IconFontGlyph';
import {ICON_DRAWINGS, ICON_GLYPHS} from './iconTable';
import {drawingNames, SvgIcon} from './SvgIcon';

// icons are hidden from screen readers, and the tests must find them
configure({defaultIncludeHiddenElements: true});

const glyph = (name: string) => iconFontGlyphs.get(name)!;

test("every icon name has a character or drawing, and fixed character codes don't change", () => {
  expect([...ICON_GLYPHS.values()].filter(name => !iconFontGlyphs.has(name))).toEqual([]);
  expect([...ICON_DRAWINGS.values()].filter(({drawing}) => !drawingNames.includes(drawing as never))).toEqual(
    [],
  );
  expect(new Set(iconFontGlyphs.values()).size).toBe(iconFontGlyphs.size);
  expect([glyph('Filled-Calendar'), glyph('Arrow-Next'), glyph('Beta')]).toEqual([
    '\uea08',
    '\ue950',
    '\ue953',
  ]);
});

test.each([
  ['Close', 'qn-close', undefined],
  ['cross', 'qn-close', 0.5], // drawn with another component, which applies the `style` prop
  ['link', 'Link', 0.5],
  ['Link', 'Link', undefined],
  ['Arrow-Next', 'Arrow-Next', undefined], // a name that only the icon font knows
])('the icon %s shows the character %s', (name, glyphName, opacity) => {
  render(<Icon name={name} size={20} style={{opacity: 0.5}} />);
  const {fontSize, color, fontFamily, ...style} = StyleSheet.flatten(
    screen.getByText(glyph(glyphName)).props.style,
  );
  expect({fontSize, color, fontFamily}).toEqual({fontSize: 20, color: 'black', fontFamily: 'Icomoon'});
  expect(style.opacity).toBe(opacity);
});

test('a rotated arrow ignores the style prop', () => {
  render(<Icon name="Right_Arrow" style={{transform: [{scale: 2}]}} />);
  expect(screen.getByText(glyph('Dropdown-Down'))).toHaveStyle({transform: [{rotate: '-90deg'}]});
});

test('the lock is narrower than high', () => {
  render(<Icon name="Lock" size={20} />);
  expect(screen.root).toHaveStyle({width: 18, height: 20});
});

test('most drawings have the given size, and unknown names show a character of the icon font', () => {
  const size = () => {
    const {bbWidth, bbHeight} = screen.root.props;
    return [Number(bbWidth), Number(bbHeight)];
  };
  render(<SvgIcon name="Star_Filled" width={30} height={31} />);
  expect(size()).toEqual([30, 31]);
  screen.rerender(<SvgIcon name="Online" width={40} height={40} />);
  expect(size()).toEqual([20, 20]);
  screen.rerender(<SvgIcon name="Arrow-Next" width={40} color="red" />);
  expect(screen.getByText(glyph('Arrow-Next'))).toHaveStyle({fontSize: 14, color: 'black'});
});
