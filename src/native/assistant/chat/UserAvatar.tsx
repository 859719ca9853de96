import {Image, type ImageStyle} from 'expo-image';
import type {ReactNode} from 'react';
import {Pressable, StyleSheet, View, type StyleProp, type TextStyle} from 'react-native';
import {Text} from '@/components/Text';

export interface ChatUser {
  _id?: unknown;
  name?: string | null;
  /** An address, a packaged picture, or what draws it. */
  avatar?: string | number | ((style: StyleProp<ImageStyle>) => ReactNode) | null;
}

interface Props {
  user?: ChatUser | null;
  onPress?: (() => void) | null;
  onLongPress?: (() => void) | null;
  avatarStyle?: StyleProp<ImageStyle>;
  textStyle?: StyleProp<TextStyle>;
}

const COLORS = [
  '#E67E22', // carrot
  '#2ECC71', // emerald
  '#3498DB', // peter river
  '#8E44AD', // wisteria
  '#E74C3C', // alizarin
  '#1ABC9C', // turquoise
  '#2C3E50', // midnight blue
];

/** The initials of a sender, and a colour that stays the same for the name. */
export function setAvatarColor(user?: ChatUser | null) {
  const name = user?.name || '';
  const [first, second = ''] = name.toUpperCase().split(' ');
  let sum = 0;
  for (let i = 0; i < name.length; i++) sum += name.charCodeAt(i);
  const initial = ([letter = '']: string) => letter; // by character: an emoji is two code units long
  return {avatarName: initial(first) + initial(second), avatarColor: COLORS[sum % COLORS.length]};
}

/** One sender of the chat: the picture, else initials on a colour, else an empty place. */
export function UserAvatar({user, onPress, onLongPress, avatarStyle, textStyle}: Props) {
  const style = [styles.avatar, avatarStyle];
  if (!user?.name && !user?.avatar) return <View style={style as object} />;
  const {name, avatar} = user;
  const touch = {
    disabled: !onPress,
    onPress: () => onPress?.(),
    onLongPress: () => onLongPress?.(),
    hitSlop: 4,
    accessibilityRole: onPress ? ('button' as const) : ('image' as const),
    accessibilityLabel: name ?? undefined,
  };
  if (typeof avatar === 'function') return <Pressable {...touch}>{avatar(style)}</Pressable>;
  if (avatar) {
    const source = typeof avatar === 'number' ? avatar : {uri: avatar};
    return (
      <Pressable {...touch}>
        <Image source={source} priority="normal" style={style} />
      </Pressable>
    );
  }
  const {avatarName, avatarColor} = setAvatarColor(user);
  return (
    <Pressable {...touch} style={[style as object, styles.letters, {backgroundColor: avatarColor}]}>
      <Text style={[styles.text, textStyle]}>{avatarName}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  avatar: {width: 40, height: 40, borderRadius: 20},
  letters: {alignItems: 'center', justifyContent: 'center'},
  text: {color: 'white', fontSize: 16, fontWeight: '100'},
});
