import {Image, type ImageStyle} from 'expo-image';
import {View} from 'react-native';
import {extensionOf} from '@/lib/fileNames';
import {textOf} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {ICON_SHAPE} from './templateConstants';

const SIDES = new Map([
  ['small', 16],
  ['medium', 60],
  ['large', 80],
]);
const OTHER_SIDE = 40;

interface Picture {
  image?: unknown;
  /** "circle-img" for a round picture. */
  iconShape?: unknown;
  width?: number;
  height?: number;
  /** "small", "medium" or "large". It replaces `width` and `height`. */
  iconSize?: unknown;
}

const isDrawing = (address: string) => extensionOf(address) === 'svg';

/** Returns the style of a picture: round or with rounded corners. An SVG that isn't round gets a border. */
function shapeOf(address: string, iconShape: unknown): ImageStyle {
  const isRound = iconShape === ICON_SHAPE.CIRCLE_IMG;
  if (!isDrawing(address)) return {borderRadius: isRound ? 75 : 5};
  return isRound ? {} : {borderWidth: 1, borderColor: 'black', borderRadius: 5};
}

interface Framed {
  address: string;
  iconShape?: unknown;
  width: number;
  height: number;
}

/** A picture that fills the given size. Without an address the space stays empty. */
export const FramedPicture = ({address, iconShape, width, height}: Framed) => (
  <View>
    <Image
      source={address || null}
      contentFit="cover"
      style={[{width: normalize(width), height: normalize(height)}, shapeOf(address, iconShape)]}
    />
  </View>
);

/** Renders the picture of an item, or nothing if the item has none. */
export function renderImage({image, iconShape, width = 38, height = 45, iconSize}: Picture) {
  const address = textOf(image);
  if (!address?.trim()) return null;
  const word = textOf(iconSize);
  const side = word?.trim() ? (SIDES.get(word) ?? OTHER_SIDE) : undefined;
  return (
    <FramedPicture address={address} iconShape={iconShape} width={side ?? width} height={side ?? height} />
  );
}
