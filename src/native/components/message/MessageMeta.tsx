import {ActivityIndicator, Pressable, StyleSheet, View} from 'react-native';
import {ResourceState} from '@/database';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {Icon} from '../Icon';
import {Text} from '../Text';
import {ListOfEmoji} from './ListOfEmoji';
import {messageBubbleStyles} from './messageBubbleStyles';
import type {MessageRow} from './messageRow';
import type {ReactionType} from './reactions';

interface Props {
  row: MessageRow;
  /** Undefined if the user can't send messages here any more. */
  onRetry?: () => void;
  onReaction: (reaction: ReactionType) => void;
  onSmiley: () => void;
  onReminder: (remindAt: number) => void;
}

/** The row below a message with its send state, time, reactions and reminder. */
export function MessageMeta({row, onRetry, onReaction, onSmiley, onReminder}: Props) {
  const {messageState, isOwn, hasTime, isFailed, isRecalled, remindAt, time} = row;
  // Successive messages show "sent" only once, like the time. Unsent and failed messages always show their
  // state.
  const isSent = messageState === ResourceState.SENT || messageState === ResourceState.NONE;
  const hasStatus = isOwn && (hasTime || !isSent);
  const hasReactions = !isRecalled && Object.values(row.counts).some(count => count > 0);
  if (!hasStatus && !hasTime && !hasReactions && !remindAt) return null;
  return (
    <View style={[styles.meta, isOwn && styles.reversed]}>
      {hasStatus && <SendState messageState={messageState} onRetry={onRetry} />}
      {hasTime && !isFailed && <Text style={messageBubbleStyles.timeStamp}>{time}</Text>}
      {hasReactions && (
        <ListOfEmoji
          data={row.counts}
          userReaction={row.userReaction}
          onClick={onReaction}
          onSmileyClick={onSmiley}
        />
      )}
      {remindAt && (
        <Pressable
          accessibilityRole="button"
          hitSlop={10}
          onPress={() => onReminder(remindAt)}
          style={({pressed}) => [styles.reminder, pressed && styles.pressed]}
        >
          <Icon name="history" size={14} color={colors.zolvaGray} />
          <Text translate numberOfLines={1} style={styles.reminderText}>
            Reminder
          </Text>
        </Pressable>
      )}
    </View>
  );
}

function SendState({messageState, onRetry}: {messageState: ResourceState; onRetry?: () => void}) {
  switch (messageState) {
    case ResourceState.NONE:
    case ResourceState.SENT:
      return (
        <View accessible accessibilityLabel="Sent">
          <Icon name="Checked" size={15} color="#4A90E2" />
        </View>
      );
    case ResourceState.FAILED:
      return (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={onRetry ? 'Sending Failed. Retry' : 'Sending Failed'}
          hitSlop={8}
          disabled={!onRetry}
          onPress={onRetry}
          style={({pressed}) => [styles.retry, pressed && styles.pressed]}
        >
          <Text style={messageBubbleStyles.timeStamp1}>Sending Failed</Text>
          {onRetry && <Icon name="Retry" size={15} color={colors.color_DD3646} />}
        </Pressable>
      );
    default:
      return <ActivityIndicator accessibilityLabel="Sending" size={10} color="#4A90E2" />;
  }
}

const row = {flexDirection: 'row', alignItems: 'center'} as const;
const styles = StyleSheet.create({
  meta: {...row, flexWrap: 'wrap', gap: 7, marginTop: 4, minHeight: 18},
  reversed: {flexDirection: 'row-reverse'},
  pressed: {opacity: 0.6},
  retry: {...row, gap: 5, height: 30},
  reminder: {
    ...row,
    gap: 4,
    height: 24,
    paddingHorizontal: 8,
    borderRadius: 12,
    backgroundColor: colors.grey,
  },
  reminderText: {fontSize: normalize(12), color: colors.zolvaGray},
});
