import {StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import type {Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {Touch} from '../templates/Touch';
import {HomeCard} from './HomeCard';
import {countOf, type OnItemPress} from './panelData';

interface Counter {
  icon: string;
  title: string;
  color: string;
  iconColor?: string;
  /** The name of the field that contains the count. */
  key: string;
  type: 'postback' | 'action';
  payload?: string;
  action?: string;
}

const COUNTERS: readonly Counter[] = [
  {
    icon: 'Day_View',
    title: 'Meetings proposed',
    color: '#FF784B',
    key: 'meetingRequestsFollowUpCount',
    type: 'postback',
    payload: 'Show me the status of my meeting requests',
  },
  {
    icon: 'Caution',
    title: 'Tasks overdue',
    color: '#DD3646',
    key: 'overdueTasksCount',
    type: 'postback',
    payload: 'Show my overdue task',
  },
  {
    icon: 'email',
    title: 'Unread emails',
    color: '#28A745',
    key: 'unreadEmailsCount',
    type: 'postback',
    payload: 'Show my Unread emails',
  },
  {
    icon: 'notification',
    title: 'Notifications',
    color: '#FFDA2D',
    iconColor: '#000000',
    key: 'notification',
    type: 'action',
    action: 'widget_notification',
  },
];

const singular = (title: string) => title.replace(/s\b/, '');

interface Props {
  summary?: Fields;
  /** The number of unread notifications on the bell icon. */
  badgeCount?: number;
  onItemPress?: OnItemPress;
}

/** Counters for the user's day, such as overdue tasks and unread e-mails. */
export function SummaryWidget({summary, badgeCount, onItemPress}: Props) {
  const counts: Fields = {...summary, notification: summary && badgeCount};
  const sumList = COUNTERS.map(row => ({...row, value: countOf(counts[row.key])})).filter(
    ({value}) => value > 0,
  );
  return (
    <HomeCard title="Today's summary" icon={{name: 'WsFile', color: colors.blue}}>
      {sumList.map(row => (
        <Touch
          key={row.key}
          onPress={() => onItemPress?.(row.type === 'postback' ? row.payload : row)}
          style={styles.row}
        >
          <View style={[styles.badge, {backgroundColor: row.color}]}>
            <Icon name={row.icon} size={18} color={row.iconColor ?? 'white'} />
          </View>
          <Text style={styles.text}>
            <Text style={[styles.text, styles.count]}>{row.value}</Text>
            {` ${row.value === 1 ? singular(row.title) : row.title}`}
          </Text>
        </Touch>
      ))}
    </HomeCard>
  );
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 48},
  badge: {width: 34, height: 34, borderRadius: 17, alignItems: 'center', justifyContent: 'center'},
  text: {flexShrink: 1, fontSize: normalize(15), color: colors.color_202124},
  count: {fontWeight: 'bold'},
});
