import {format} from 'date-fns/format';
import {StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {PersonAvatar} from '@/components/PersonAvatar';
import {CodePill} from '@/components/schedule/CodePill';
import {Text} from '@/components/Text';
import {useToday} from '@/components/useMinute';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {dayLabel, startOf, type CalendarDay} from '@/lib/days';
import {fieldsOf, momentOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {dueDay} from '@/lib/tasks';
import {Touch} from './Touch';

export interface StatusColor {
  bg: string;
  color: string;
}

const OTHER_STATUS: StatusColor = {bg: 'white', color: colors.color_202124};
export const STATUS_COLORS = new Map<unknown, StatusColor>([
  ['Open', {bg: '#F2B705', color: colors.color_202124}],
  ['On hold', {bg: '#3C4043', color: 'white'}],
  ['In Progress', {bg: '#784BD1', color: 'white'}],
]);

const weekdayAndDate = (moment: number) => format(moment, 'EEE, MMM dd');
const dueText = (day: CalendarDay) =>
  dayLabel(startOf(day).getTime(), {far: weekdayAndDate, ahead: weekdayAndDate});

const Person = ({person}: {person: Fields}) => (
  <PersonAvatar
    size={28}
    borderRadius={28}
    style={styles.person}
    textStyle={styles.letter}
    name={textOf(person.fN)}
    color={textOf(person.color)}
    profileIcon={textOf(person.icon)}
    userId={textOf(person.id)}
  />
);

/** The avatars of one or two people. For more than two, the first avatar and the number of the others. */
function InviteeView({people, onPress}: {people: unknown; onPress: () => void}) {
  const all = Array.isArray(people) ? people.map(fieldsOf) : [];
  const shown = all.slice(0, all.length > 2 ? 1 : 2);
  if (!shown.length || !shown.every(({id}) => id)) return null;
  return (
    <Touch onPress={onPress} hitSlop={8} accessibilityLabel={t('Assignees')} style={styles.people}>
      {shown.map((person, index) => (
        <View key={index} style={index > 0 && styles.overlapping}>
          <Person person={person} />
        </View>
      ))}
      {all.length > 2 && (
        <View style={[styles.others, styles.overlapping]}>
          <Text style={styles.othersText}>{`+${all.length - 1}`}</Text>
        </View>
      )}
    </Touch>
  );
}

interface Props {
  task: Fields;
  statusColors: Map<unknown, StatusColor>;
  onAssignees: () => void;
}

/** The assignees, the status and the due date of a task. */
export function TaskFacts({task, statusColors, onAssignees}: Props) {
  useToday(); // "Tomorrow" becomes "Today" at midnight
  const status = textOf(task.status);
  const due = dueDay(momentOf(task.dueDate || undefined));
  const look = statusColors.get(status) ?? OTHER_STATUS;
  return (
    <View style={styles.facts}>
      <InviteeView people={task.assignee} onPress={onAssignees} />
      {!!status && <CodePill code={{title: status, color: look.bg}} textColor={look.color} />}
      {due && (
        <View style={styles.due}>
          <Icon name="Clock" size={16} />
          <Text style={styles.dueText}>{dueText(due)}</Text>
        </View>
      )}
    </View>
  );
}

export const taskTitle = {
  fontSize: normalize(15),
  fontWeight: 'bold',
  color: colors.color_202124,
} as const;

const styles = StyleSheet.create({
  facts: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8, paddingVertical: 6},
  people: {flexDirection: 'row', alignItems: 'center'},
  person: {overflow: 'hidden'},
  letter: {fontSize: normalize(18)},
  overlapping: {marginLeft: -8},
  others: {
    width: 28,
    height: 28,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.blue,
  },
  othersText: {color: 'white', fontSize: normalize(12)},
  due: {flexDirection: 'row', alignItems: 'center', gap: 5},
  dueText: {fontSize: normalize(13), color: colors.color_202124},
});
