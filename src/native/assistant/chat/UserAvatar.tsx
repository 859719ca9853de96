import {Image, type ImageStyle} from 'expo-image';
import type {ReactNode} from 'react';
import {Pressable, StyleSheet, View, type StyleProp, type TextStyle} from 'react-native';
import {Text} from '@/components/Text';

export interface ChatUser {
  _id?: unknown;
  name?: string | null;
  /** The URL of a picture, a picture bundled with the app, or a function that renders the avatar. */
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
  '#E67E22', // orange
  '#2ECC71', // green
  '#3498DB', // blue
  '#8E44AD', // purple
  '#E74C3C', // red
  '#1ABC9C', // turquoise
  '#2C3E50', // dark blue
];

/** Returns the initials of a sender, and a colour that is always the same for the same name. */
export function setAvatarColor(user?: ChatUser | null) {
  const name = user?.name || '';
  const [first, second = ''] = name.toUpperCase().split(' ');
  let sum = 0;
  for (let i = 0; i < name.length; i++) sum += name.charCodeAt(i);
  const initial = ([letter = '']: string) => letter; // `name[0]` would cut an emoji in half
  return {avatarName: initial(first) + initial(second), avatarColor: COLORS[sum % COLORS.length]};
}

/** The avatar of a sender: their picture or initials. Without a name and picture the space stays empty. */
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
