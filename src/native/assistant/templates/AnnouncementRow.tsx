import {format} from 'date-fns/format';
import {StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {useToday} from '@/components/useMinute';
import {colors} from '@/lib/colors';
import {dayLabel} from '@/lib/days';
import {fieldsOf, momentOf, objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {fullName} from '@/lib/names';
import {normalize} from '@/lib/normalize';
import {MarkdownText} from './MarkdownText';
import {Touch} from './Touch';

/** Returns "3:05 pm" for today, "Yesterday", "Last Monday", or the date and time if that was longer ago. */
export function announcementTime(lastMod: unknown): string {
  const moment = momentOf(lastMod || undefined);
  if (moment === undefined) return '';
  return dayLabel(moment, {
    far: day => format(day, 'dd/MM/yyyy h:mm a'),
    near: label => (label === 'Today' ? format(moment, 'h:mm aaa') : label),
  });
}

const Count = ({icon, count}: {icon: string; count: unknown}) => (
  <View style={styles.count}>
    <Icon name={icon} size={16} color="grey" />
    <Text style={styles.grey}>{textOf(count) ?? '0'}</Text>
  </View>
);

interface Props {
  announcement: Fields;
  onPress: () => void;
  /** Whether the row belongs to the full list, which has other icons. */
  isInFullList?: boolean;
}

export function AnnouncementRow({announcement, onPress, isInFullList}: Props) {
  useToday(); // "3:05 pm" becomes "Yesterday" at midnight
  const {owner, lastMod, sharedList, title, desc, nComments, nLikes} = announcement;
  const {fN, lN} = fieldsOf(owner);
  const shared = textOf(objectsOf<Fields>(sharedList)?.[0]?.name);
  return (
    <Touch onPress={onPress} style={styles.row}>
      <View style={styles.mark}>
        <Icon name="GroupIcon" size={40} color="black" />
      </View>
      <View style={styles.lines}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={styles.name}>
            {fullName({fN: textOf(fN), lN: textOf(lN)})}
          </Text>
          <Text style={styles.grey}>{announcementTime(lastMod)}</Text>
        </View>
        {!!shared && <Text style={styles.grey}>{shared}</Text>}
        <MarkdownText text={textOf(title) ?? ''} style={styles.text} />
        <MarkdownText text={textOf(desc) ?? ''} style={styles.text} />
        <View style={styles.counts}>
          <Count icon={isInFullList ? 'Comment_Icon' : 'Comment_Material'} count={nComments} />
          <Count icon={isInFullList ? 'like' : 'Like_Filled'} count={nLikes} />
        </View>
      </View>
    </Touch>
  );
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', gap: 8, padding: 10},
  mark: {width: 60, height: 60, alignItems: 'center', justifyContent: 'center'},
  lines: {flex: 1, gap: 4},
  line: {flexDirection: 'row', alignItems: 'baseline', gap: 8},
  name: {flex: 1, fontSize: normalize(16), fontWeight: '500', color: colors.color_202124},
  grey: {fontSize: normalize(14), color: 'grey'},
  text: {fontSize: normalize(14), color: colors.color_202124},
  counts: {flexDirection: 'row', gap: 50, marginTop: 2},
  count: {flexDirection: 'row', alignItems: 'center', gap: 6},
});
