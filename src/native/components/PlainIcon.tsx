import {Image, View, type StyleProp, type TextStyle} from 'react-native';
import AntDesign from '@expo/vector-icons/AntDesign';
import Octicons from '@expo/vector-icons/Octicons';
import {IconFontGlyph} from './IconFontGlyph';
import {ICON_DRAWINGS, ICON_GLYPHS, ICON_PICTURES, STYLED_GLYPHS, TURNED_GLYPHS} from './iconTable';
import {SvgIcon} from './SvgIcon';

export interface PlainIconProps {
  /** The name of an icon of the app, or of a character in the icon font. */
  name?: string;
  size?: number;
  color?: string;
  /** Only some icons use this. */
  style?: StyleProp<TextStyle>;
}

const IN_CONTAINER = new Set(['vantu', 'vantuFilled', 'vantuInactive', 'WelcomeLogo']);

/**
 * Shows any icon except the profile picture of the signed-in user, which only `Icon` can show. Avatars use
 * this component, because `Icon` itself imports them.
 */
export function PlainIcon({name = '', size, color = 'black', style}: PlainIconProps) {
  const glyph = ICON_GLYPHS.get(name);
  if (glyph) {
    const ownStyle = TURNED_GLYPHS.get(name) ?? (STYLED_GLYPHS.has(name) ? style : undefined);
    return <IconFontGlyph name={glyph} size={size} color={color} style={ownStyle} />;
  }

  const drawn = ICON_DRAWINGS.get(name);
  if (drawn) {
    return (
      <SvgIcon name={drawn.drawing} width={size} height={size} color={drawn.isColored ? color : undefined} />
    );
  }

  const picture = ICON_PICTURES.get(name);
  if (picture) {
    const width = name === 'Lock' && size ? size - 2 : size;
    const image = (
      <Image
        source={picture}
        style={{width, height: size}}
        resizeMode={name === 'sad' ? 'cover' : undefined}
      />
    );
    return IN_CONTAINER.has(name) ? <View>{image}</View> : image;
  }

  switch (name) {
    case 'Froala':
      return <AntDesign name="edit" size={size} color={color} />;
    case 'Question':
      return <AntDesign name="question-circle" size={size} color={color} />;
    case 'Up':
      return <AntDesign name="up" size={size} color={color} />;
    case 'Down':
      return <AntDesign name="down" size={size} color={color} />;
    case 'Contact_Unmute':
      return <Octicons name="unmute" size={size} color={color} />;
    default:
      return <IconFontGlyph name={name} size={size} color={color} />;
  }
}
