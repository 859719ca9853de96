import {memo} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {Avatar, pictureOf} from '@/components/Avatar';
import type {AudioPlayer} from '@/components/message/AudioPlayer';
import {renderUnForURL} from '@/components/message/linkCards';
import {ListOfEmoji} from '@/components/message/ListOfEmoji';
import {MultiComponentView} from '@/components/message/MultiComponentView';
import {openPostMedia} from '@/components/message/openPostMedia';
import {notReadYet, PostState} from '@/components/message/PostComponent';
import {ReminderTag} from '@/components/message/PostTags';
import {postRow} from '@/components/message/postRow';
import type {ReactionType} from '@/components/message/reactions';
import {watchPost} from '@/components/message/watchPost';
import {ItemContext} from '@/components/message/ItemContext';
import {ZolvaParsedText} from '@/components/message/ZolvaParsedText';
import {Text} from '@/components/Text';
import {useToday} from '@/components/useMinute';
import {useObserved} from '@/components/useObserved';
import {ResourceState, type Posts} from '@/database';
import {colors} from '@/lib/colors';
import {getTimeline} from '@/lib/dates';
import {personName} from '@/lib/names';
import {normalize} from '@/lib/normalize';
import {decode} from '@/lib/htmlEntities';

interface Props {
  item: Posts;
  audioPlayer: AudioPlayer;
  onLongPress: (comment: Posts, isOwn: boolean) => void;
  onEmojiClickCB: (comment: Posts, reaction: ReactionType) => void;
  onSmileyClicked: (comment: Posts) => void;
  onReminderPressed: (comment: Posts, remindAt: number) => void;
  /** Undefined if comments can no longer be sent, for example because the post was deleted. */
  onRetryCB?: (comment: Posts) => void;
}

/** A comment. It renders again when its record in the local database changes. */
export const CommentItem = memo(function CommentItem({item, audioPlayer, ...host}: Props) {
  const stored = useObserved(() => watchPost(item), [item]);
  useToday(); // "9:05 AM" becomes "Yesterday" at midnight
  if (!stored) return notReadYet;
  const row = postRow(stored, {fromCommentSection: true});
  const {author, isOwn, media, counts, reactionSum, userReaction, remindAt, postId, messageState} = row;
  const text = row.texts.findLast(({componentType}) => componentType === 'text')?.componentBody ?? '';
  const openOptions = () => host.onLongPress(item, isOwn);
  return (
    <Pressable
      accessible={false}
      onLongPress={openOptions}
      style={({pressed}) => [styles.comment, pressed && styles.pressed]}
    >
      <Avatar rad={normalize(24)} textSize={normalize(12)} type="offline" {...pictureOf(author)} />
      <View style={styles.body}>
        <View style={styles.header}>
          <Text numberOfLines={1} style={styles.author}>
            {personName(author)}
          </Text>
          <PostState messageState={messageState} timelineText={getTimeline(item.createdOn, 'thread')} />
        </View>
        {remindAt && <ReminderTag onPress={() => host.onReminderPressed(item, remindAt)} />}
        <ItemContext value={{onLongPress: openOptions}}>
          {text !== '' &&
            (row.linkPreviews[0]?.title ? (
              renderUnForURL('text', text, row.linkPreviews)
            ) : (
              <ZolvaParsedText style={styles.text}>{decode(text)}</ZolvaParsedText>
            ))}
          {media.length > 0 && (
            <View style={styles.media}>
              <MultiComponentView
                components={media}
                borderRadius={10}
                postId={postId}
                audioPlayer={audioPlayer}
                particularMediaClick={id => openPostMedia(stored, id)}
                onLongClickMedia={openOptions}
              />
            </View>
          )}
        </ItemContext>
        {reactionSum > 0 && (
          <View style={styles.reactions}>
            <ListOfEmoji
              data={counts}
              userReaction={userReaction}
              onClick={reaction => host.onEmojiClickCB(item, reaction)}
              onSmileyClick={() => host.onSmileyClicked(item)}
            />
          </View>
        )}
      </View>
      {messageState === ResourceState.FAILED && host.onRetryCB && (
        <Pressable
          accessibilityRole="button"
          hitSlop={12}
          onPress={() => host.onRetryCB?.(item)}
          style={({pressed}) => [styles.retry, pressed && styles.pressed]}
        >
          <Text translate style={styles.retryText}>
            Retry
          </Text>
        </Pressable>
      )}
    </Pressable>
  );
});

const styles = StyleSheet.create({
  comment: {flexDirection: 'row', gap: 10, paddingHorizontal: 12, paddingVertical: 8},
  pressed: {backgroundColor: colors.greyLight},
  body: {flex: 1},
  header: {flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: normalize(24)},
  author: {flexShrink: 1, fontSize: normalize(14), fontWeight: 'bold', color: colors.color_202124},
  text: {fontSize: normalize(15), lineHeight: normalize(21)},
  media: {maxWidth: 250, marginTop: 4},
  reactions: {marginTop: 6},
  retry: {minHeight: 44, justifyContent: 'center'},
  retryText: {fontSize: normalize(14), fontWeight: '500', color: colors.color_DD3646},
});
