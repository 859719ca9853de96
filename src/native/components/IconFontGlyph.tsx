import {Text, type StyleProp, type TextStyle} from 'react-native';
import iconFontSelection from '@/assets/fonts/iconFontSelection.json';
import {iconFontFamily} from '@/platform/fonts';

/** Glyph name -> its character in the icon font. */
export const iconFontGlyphs = new Map(
  iconFontSelection.icons.map(({properties}) => [properties.name, String.fromCodePoint(properties.code)]),
);

interface Props {
  /** Name of a glyph; nothing is drawn for a name that the font lacks. */
  name?: string;
  size?: number;
  color?: string;
  style?: StyleProp<TextStyle>;
}

const font: TextStyle = {
  fontFamily: iconFontFamily,
  fontWeight: 'normal',
  fontStyle: 'normal',
  includeFontPadding: false, // Android would move the glyph off its centre
};

/** One glyph of the app's icon font. Screen readers skip it: the button around it has the label. */
export function IconFontGlyph({name = '', size = 14, color = 'black', style}: Props) {
  return (
    <Text
      aria-hidden
      selectable={false}
      allowFontScaling={false}
      style={[{fontSize: size, lineHeight: size, color}, style, font]}
    >
      {iconFontGlyphs.get(name)}
    </Text>
  );
}
