import {format} from 'date-fns/format';
import {useEffect, useMemo, useState} from 'react';
import {View, type StyleProp, type TextStyle, type ViewStyle} from 'react-native';
import {Image} from 'expo-image';
import {getUserId} from '@/lib/currentUser';
import {generateId} from '@/lib/ids';
import {isIOS} from '@/platform/flags';
import {onReachability} from '@/platform/reachability';
import {serverConfig} from '@/platform/serverConfig';
import {generateBackgroundStyle, getColor, getContainerStyle} from './avatarUtils';
import {LetterAvatar} from './LetterAvatar';
import {useOwnPictureMark} from './ownPicture';

export interface PersonAvatarProps {
  name?: string | null;
  /** A number, or its text. */
  size?: number | string;
  height?: number;
  width?: number;
  /** The background; with `backgroundColor` given, the colour of the letters. */
  color?: string;
  backgroundColor?: string;
  style?: StyleProp<ViewStyle>;
  borderRadius?: number;
  textStyle?: StyleProp<TextStyle>;
  displayFullText?: boolean;
  twoLettersText?: string;
  /** "profile.png" when the server holds a picture of the person. */
  profileIcon?: string;
  userId?: string;
  /** Fetches the picture anew when it changes. */
  updateProfile?: unknown;
  /** The second of a group, half under the first. */
  isSecond?: boolean;
  /** On the profile screen each fetch has an address of its own, past every cache. */
  fromProfile?: boolean;
  src?: unknown;
  bgColor?: unknown;
  bgColors?: unknown;
  imageStyle?: unknown;
  component?: unknown;
}

const PALETTE = ['#2ecc71', '#3498db', '#8e44ad', '#e67e22'].map(bgColor => ({bgColor, textColor: '#fff'}));

/** A person: the picture that the server holds, else the first letter of the name on a colour of its own. */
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
  const name = givenName ?? 'User'; // stored people may have null
  const side = typeof size === 'string' ? parseInt(size, 10) : size;
  const {height = side, width = side} = box;

  const ownMark = useOwnPictureMark();
  // Caches keep a picture for as long as its address: others' for a day.
  const mark = userId === getUserId() ? ownMark : format(new Date(), 'yyyyMMdd');
  const picture = useMemo(() => {
    if (profileIcon !== 'profile.png' || !userId) return undefined;
    const address = `${serverConfig.appServer}api/1.1/getMediaStream/profilePictures/${userId}/d_64x64_profile.png`;
    return {uri: `${address}?${fromProfile ? `test=${generateId()}` : mark}`};
    // eslint-disable-next-line react-hooks/exhaustive-deps -- a changed name or marker fetches the picture anew
  }, [name, updateProfile, profileIcon, userId, fromProfile, mark]);
  const [missing, setMissing] = useState<object>();
  useEffect(() => {
    if (!missing) return;
    // Perhaps only the connection was.
    let wasOffline = false;
    return onReachability(isOnline => {
      if (isOnline && wasOffline) setMissing(undefined);
      wasOffline = !isOnline;
    });
  }, [missing]);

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
      {picture && picture !== missing ? (
        <Image
          source={picture}
          cachePolicy="memory-disk"
          priority="normal"
          contentFit="cover"
          style={{height, width}}
          onError={() => setMissing(picture)}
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
