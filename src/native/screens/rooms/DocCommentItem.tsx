import {memo} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {Avatar} from '@/components/Avatar';
import {Icon} from '@/components/Icon';
import {HtmlText} from '@/components/message/HtmlText';
import {Text} from '@/components/Text';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {getTimeline} from '@/lib/dates';
import {fullName} from '@/lib/names';
import {normalize} from '@/lib/normalize';
import {isOpen, type DocComment} from './docComment';

interface Props {
  item: DocComment;
  /** How many replies there are, in words. */
  replyCount?: string;
  showReplies: boolean;
  onCommentClick?: (pressed: {data: DocComment; showReplies: boolean}) => void;
}

/** A comment on a document with the passage that it is about. */
export const DocCommentItem = memo(function DocCommentItem(props: Props) {
  const {item, replyCount, showReplies, onCommentClick} = props;
  const {author, createdOn, components, templateData} = item;
  return (
    <View style={styles.comment}>
      <View style={styles.top}>
        <View style={!!templateData?.hTxt && styles.passage}>
          <Text style={styles.passageText}>{templateData?.hTxt}</Text>
        </View>
        <View accessible accessibilityLabel={t(isOpen(item) ? 'Open' : 'Resolved')}>
          <Icon name="Checked" size={normalize(24)} color={isOpen(item) ? '#202124' : '#28A745'} />
        </View>
      </View>
      <Pressable
        accessible={false}
        onPress={() => onCommentClick?.({data: item, showReplies})}
        style={styles.card}
      >
        <View style={styles.header}>
          <Avatar
            rad={32}
            name={author?.fN}
            color={author?.color}
            profileIcon={author?.icon}
            userId={author?.id}
          />
          <Text numberOfLines={1} style={styles.author}>
            {fullName(author)}
          </Text>
          <Text style={styles.grey}>{getTimeline(createdOn, 'thread')}</Text>
          <Icon name="options" size={normalize(15)} color={colors.zolvaGray} />
        </View>
        <HtmlText>{components?.[0]?.componentBody}</HtmlText>
        {!!replyCount && <Text style={[styles.grey, styles.replies]}>{replyCount}</Text>}
      </Pressable>
    </View>
  );
});

const row = {flexDirection: 'row', alignItems: 'center'} as const;
const styles = StyleSheet.create({
  comment: {padding: 16, gap: 10},
  top: {...row, justifyContent: 'space-between', gap: 12},
  passage: {
    flexShrink: 1,
    paddingHorizontal: 8,
    paddingVertical: 4,
    backgroundColor: '#FFF9DB',
    borderBottomWidth: 2,
    borderBottomColor: '#FFDA2D',
  },
  passageText: {fontSize: normalize(14), color: colors.color_202124},
  card: {
    gap: 8,
    padding: 12,
    borderWidth: 1,
    borderColor: '#E4E5E7',
    borderRadius: 8,
    backgroundColor: '#F8F9FA',
  },
  header: {...row, gap: 8},
  author: {flex: 1, fontSize: normalize(16), fontWeight: '500', color: colors.color_202124},
  grey: {fontSize: normalize(12), color: colors.zolvaGray},
  replies: {alignSelf: 'flex-end'},
});
