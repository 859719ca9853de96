import {Component, type ReactNode} from 'react';
import {StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';
import {fieldsOf} from '@/lib/fromOthers';
import {AssistantMessageBubble, type BubbleProps} from '../AssistantMessageBubble';
import type {ChatItem} from '../messageParts';
import type {BubblePosition} from '../Time';
import {Avatar, type SenderAvatarProps} from './Avatar';
import {Day, type DayProps} from './Day';
import {isSameUser} from './compareMessages';

type PartProps = Omit<MessageProps, 'containerStyle'>;

export interface MessageProps
  extends
    Omit<BubbleProps, 'containerStyle' | 'position' | 'textStyle'>,
    Pick<
      SenderAvatarProps,
      | 'renderAvatar'
      | 'renderAvatarOnTop'
      | 'showAvatarForEveryMessage'
      | 'imageStyle'
      | 'onPressAvatar'
      | 'onLongPressAvatar'
    >,
    Pick<DayProps, 'dateFormat'> {
  position?: BubblePosition;
  showUserAvatar?: boolean;
  /** Whether the list is inverted, so that its first item, the newest message, is at the bottom. */
  inverted?: boolean;
  renderDay?: ((props: PartProps) => ReactNode) | null;
  renderBubble?: ((props: PartProps) => ReactNode) | null;
  containerStyle?: Partial<Record<BubblePosition, StyleProp<ViewStyle>>>;
  shouldUpdateMessage?: ((before: MessageProps, now: MessageProps) => boolean) | null;
}

const REDRAWN_FOR = ['sent', 'received', 'pending', 'createdOn', 'text', 'image', 'video', 'audio'];

/** A row of the assistant's chat: the bubble, the sender's avatar, and the date if a new day starts here. */
export class Message extends Component<MessageProps> {
  static defaultProps = {
    currentMessage: {},
    previousMessage: {},
    nextMessage: {},
    position: 'left',
    user: {},
    showUserAvatar: false,
    inverted: true,
    renderDay: null,
    renderBubble: null,
    renderAvatar: null,
    shouldUpdateMessage: null,
  };

  shouldComponentUpdate(next: MessageProps) {
    const {currentMessage, previousMessage, nextMessage, shouldUpdateMessage} = this.props;
    const [before, now]: ChatItem[] = [fieldsOf(currentMessage), fieldsOf(next.currentMessage)];
    return (
      REDRAWN_FOR.some(field => before[field] !== now[field]) ||
      previousMessage !== next.previousMessage ||
      nextMessage !== next.nextMessage ||
      !!shouldUpdateMessage?.(this.props, next)
    );
  }

  private renderDay({renderDay, ...props}: PartProps) {
    if (!props.currentMessage?.createdOn) return null;
    if (renderDay) return renderDay({renderDay, ...props});
    const {currentMessage, previousMessage, nextMessage, dateFormat} = props;
    return <Day {...{currentMessage, previousMessage, nextMessage, dateFormat}} />;
  }

  private renderAvatar(props: PartProps) {
    const {user, currentMessage, showUserAvatar} = props;
    const sender = fieldsOf(currentMessage?.user);
    const isOwn = !!user?._id && user._id === sender._id;
    if ((isOwn && !showUserAvatar) || sender.avatar === null) return null;
    return <Avatar {...props} />;
  }

  render() {
    const {containerStyle, ...props} = this.props;
    const {currentMessage, nextMessage, position = 'left', inverted, renderBubble} = props;
    if (!currentMessage) return null;
    const isTight = !inverted || isSameUser(currentMessage, nextMessage);
    return (
      <View>
        {this.renderDay(props)}
        <View style={[lines[position], {marginBottom: isTight ? 2 : 10}, containerStyle?.[position]]}>
          {position === 'left' && this.renderAvatar(props)}
          {renderBubble ? renderBubble(props) : <AssistantMessageBubble {...props} position={position} />}
          {position === 'right' && this.renderAvatar(props)}
        </View>
      </View>
    );
  }
}

const lines = StyleSheet.create({
  left: {flexDirection: 'row', alignItems: 'flex-end', justifyContent: 'flex-start', marginLeft: 8},
  right: {flexDirection: 'row', alignItems: 'flex-end', justifyContent: 'flex-end', marginRight: 8},
  center: {flexDirection: 'row', alignItems: 'stretch', justifyContent: 'center'},
});
