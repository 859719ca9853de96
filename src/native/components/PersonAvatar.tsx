import {useMemo, useState} from 'react';
import {View, type StyleProp, type TextStyle, type ViewStyle} from 'react-native';
import {Image} from 'expo-image';
import {emptyArray} from '@/lib/empty';
import {generateId} from '@/lib/ids';
import {isIOS} from '@/platform/flags';
import {serverConfig} from '@/platform/serverConfig';
import {generateBackgroundStyle, getColor, getContainerStyle} from './avatarUtils';
import {LetterAvatar} from './LetterAvatar';
import {usePictureMarks} from './pictureMark';
import {usePictureRetry} from './usePictureRetry';

export interface PersonAvatarProps {
  name?: string | null;
  /** A number, or a string that contains one. */
  size?: number | string;
  height?: number;
  width?: number;
  /** The background colour. If `backgroundColor` is set, this is the colour of the letter. */
  color?: string;
  backgroundColor?: string;
  style?: StyleProp<ViewStyle>;
  borderRadius?: number;
  textStyle?: StyleProp<TextStyle>;
  displayFullText?: boolean;
  twoLettersText?: string;
  /** "profile.png" if the person has a profile picture on the server. */
  profileIcon?: string;
  userId?: string;
  /**
   * If the picture failed to load, change this value to try again. With `fromProfile`, each change loads the
   * picture again.
   */
  updateProfile?: unknown;
  /** Whether this is the second picture in the avatar of a group. The first picture covers its left edge. */
  isSecond?: boolean;
  /** Whether to bypass all caches, for the profile screen. */
  fromProfile?: boolean;
  src?: unknown;
  bgColor?: unknown;
  bgColors?: unknown;
  imageStyle?: unknown;
  component?: unknown;
}

const PALETTE = ['#2ecc71', '#3498db', '#8e44ad', '#e67e22'].map(bgColor => ({bgColor, textColor: '#fff'}));

/**
 * The picture of a person. Without a picture, shows the first letter of the name. The colour behind the
 * letter depends on the name.
 */
export function PersonAvatar({
  name: givenName,
  size = 32,
  color,
  backgroundColor,
  style,
  borderRadius,
  textStyle,
  displayFullText,
  twoLettersText,
  profileIcon,
  userId,
  updateProfile,
  isSecond,
  fromProfile = false,
  src,
  ...box
}: PersonAvatarProps) {
  const name = givenName ?? 'User'; // people in the database can have null as their name
  const side = typeof size === 'string' ? parseInt(size, 10) : size;
  const {height = side, width = side} = box;

  const marks = usePictureMarks();
  const pictures = useMemo(() => {
    if (profileIcon !== 'profile.png' || !userId) return emptyArray;
    const address = `${serverConfig.appServer}api/1.1/getMediaStream/profilePictures/${userId}/d_64x64_profile.png`;
    return (fromProfile ? [`test=${generateId()}`] : marks).map(mark => ({uri: `${address}?${mark}`}));
    // eslint-disable-next-line react-hooks/exhaustive-deps -- these props also reload the picture
  }, [name, updateProfile, profileIcon, userId, fromProfile, marks]);
  const [missing, setMissing] = useState<readonly object[]>(emptyArray);
  usePictureRetry(missing.length > 0, () => setMissing(emptyArray));
  const picture = pictures.find(one => !missing.includes(one));

  return (
    <View
      style={[
        generateBackgroundStyle(name, color ? {bgColor: color} : undefined, PALETTE),
        getContainerStyle(side, src, borderRadius),
        backgroundColor ? {backgroundColor} : undefined,
        {height, width},
        style,
        isIOS && {borderWidth: 1.5, borderColor: 'white'},
        isSecond && {paddingLeft: 5},
      ]}
    >
      {picture ? (
        <Image
          source={picture}
          cachePolicy="memory-disk"
          priority="normal"
          contentFit="cover"
          style={{height, width}}
          onError={() => setMissing([...missing, picture])}
        />
      ) : (
        <LetterAvatar
          size={side}
          height={height}
          width={width}
          name={name}
          textColor={backgroundColor ? color || getColor(name, PALETTE).textColor : 'white'}
          displayFullText={displayFullText}
          textStyle={textStyle}
          twoLettersText={twoLettersText}
        />
      )}
    </View>
  );
}
