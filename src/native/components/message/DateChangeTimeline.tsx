import {LinearGradient} from 'expo-linear-gradient';
import {memo} from 'react';
import {StyleSheet, View} from 'react-native';
import {getTimeline, type Instant} from '@/lib/dates';
import {Text} from '../Text';
import {useToday} from '../useMinute';
import {messageBubbleStyles} from './messageBubbleStyles';

export const unreadMessageTitle = 'Unread';

interface Props {
  /** A date, or the text "Unread" (an `Instant` can also be a string). */
  title?: Instant | null;
}

function Pill({title}: Props) {
  useToday(); // "Today" becomes "Yesterday" at midnight
  return (
    <View style={messageBubbleStyles.timelineMain}>
      <Text translate={title === unreadMessageTitle} style={messageBubbleStyles.timelineTextStyle}>
        {title === unreadMessageTitle ? title : getTimeline(title, 'message')}
      </Text>
    </View>
  );
}

/** The line with a date between two days, or with "Unread" above the first unread message or post. */
export const DateChangeTimeline = memo(function DateChangeTimeline({title}: Props) {
  return (
    <View style={styles.separator}>
      <LinearGradient
        colors={['#ffffff', '#E4E5E7', '#ffffff']}
        start={{x: 0, y: 0}}
        end={{x: 1, y: 0}}
        style={styles.line}
      />
      <Pill title={title} />
    </View>
  );
});

/** The date that is shown at the top while the user scrolls through a list. */
export const HeaderDateChangeTimeline = memo(function HeaderDateChangeTimeline({title}: Props) {
  return (
    <View style={styles.header}>
      <Pill title={title} />
    </View>
  );
});

const styles = StyleSheet.create({
  separator: {alignItems: 'center', justifyContent: 'center', paddingTop: 5},
  line: {position: 'absolute', top: '50%', marginTop: 2, width: 300, height: 1},
  header: {height: 30, alignItems: 'center', justifyContent: 'center'},
});
