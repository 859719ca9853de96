import type {ImageStyle} from 'expo-image';
import type {ReactNode} from 'react';
import {StyleSheet, View, type StyleProp, type TextStyle, type ViewStyle} from 'react-native';
import type {ChatItem} from '../messageParts';
import type {BubblePosition} from '../Time';
import {isSameDay, isSameUser} from './compareMessages';
import {UserAvatar, type ChatUser} from './UserAvatar';

export interface SenderAvatarProps {
  /** Null hides the avatar, a function renders a custom one, any other value shows the sender's. */
  renderAvatar?: ((props: Omit<SenderAvatarProps, 'renderAvatar'>) => ReactNode) | false | null;
  renderAvatarOnTop?: boolean;
  showAvatarForEveryMessage?: boolean;
  position?: BubblePosition;
  currentMessage?: ChatItem;
  previousMessage?: ChatItem;
  nextMessage?: ChatItem;
  containerStyle?: Partial<Record<BubblePosition, StyleProp<ViewStyle>>>;
  imageStyle?: Partial<Record<BubblePosition, StyleProp<ImageStyle>>>;
  textStyle?: StyleProp<TextStyle>;
  onPressAvatar?: (user: ChatUser) => void;
  onLongPressAvatar?: (user: ChatUser) => void;
}

/** The sender's avatar beside a message. Of several messages in a row from one sender, only one shows it. */
export function Avatar({renderAvatar, ...props}: SenderAvatarProps) {
  if (renderAvatar === null) return null;
  const {renderAvatarOnTop = false, position = 'left', containerStyle} = props;
  return (
    <View style={[slots[position], renderAvatarOnTop && styles.top, containerStyle?.[position]]}>
      <Content {...props} renderAvatar={renderAvatar} />
    </View>
  );
}

function Content({renderAvatar, ...props}: SenderAvatarProps) {
  const {currentMessage, position = 'left', textStyle, onPressAvatar, onLongPressAvatar} = props;
  const neighbour = props.renderAvatarOnTop ? props.previousMessage : props.nextMessage;
  const isInRun = isSameUser(currentMessage, neighbour) && isSameDay(currentMessage, neighbour);
  if (isInRun && !props.showAvatarForEveryMessage) return <UserAvatar avatarStyle={styles.picture} />;
  if (typeof renderAvatar === 'function') return renderAvatar(props);
  if (!currentMessage) return null;
  const user = currentMessage.user as ChatUser;
  return (
    <UserAvatar
      avatarStyle={[styles.picture, props.imageStyle?.[position]]}
      textStyle={textStyle}
      user={user}
      onPress={onPressAvatar && (() => onPressAvatar(user))}
      onLongPress={onLongPressAvatar && (() => onLongPressAvatar(user))}
    />
  );
}

const slots = StyleSheet.create({
  left: {marginRight: 8},
  center: {marginRight: 8},
  right: {marginLeft: 8},
});
const styles = StyleSheet.create({
  top: {alignSelf: 'flex-start'},
  picture: {width: 36, height: 36, borderRadius: 18},
});
