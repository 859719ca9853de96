import {Text, type StyleProp, type TextStyle} from 'react-native';
import iconFontSelection from '@/assets/fonts/iconFontSelection.json';
import {iconFontFamily} from '@/platform/fonts';

/** Maps the name of each icon to its character in the icon font. */
export const iconFontGlyphs = new Map(
  iconFontSelection.icons.map(({properties}) => [properties.name, String.fromCodePoint(properties.code)]),
);

interface Props {
  /** If the font has no icon with this name, nothing is shown. */
  name?: string;
  size?: number;
  color?: string;
  style?: StyleProp<TextStyle>;
}

const font: TextStyle = {
  fontFamily: iconFontFamily,
  fontWeight: 'normal',
  fontStyle: 'normal',
  includeFontPadding: false, // the default would move the icon out of the centre on Android
};

/** An icon of the app's icon font. Screen readers skip it, because the button around it has a label. */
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
