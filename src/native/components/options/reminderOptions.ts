import type {ReminderRequest} from '@/store/actions/requestBodies';

interface ReminderOption {
  id: string;
  text: string;
  icon: string;
  data?: ReminderRequest['scheduleAfter'];
}

const after = (id: string, text: string, days: number, hours: number, minutes: number): ReminderOption => ({
  id,
  text,
  icon: 'Delete_T',
  data: {days, hours, minutes},
});

/** The delays to choose from for the reminder of a message or post. */
export const reminderOptions: ReminderOption[] = [
  after('15_min', '15 mins', 0, 0, 15),
  after('1_hrs', '1 hr', 0, 1, 0),
  after('2_hrs', '2 hrs', 0, 2, 0),
  after('4_hrs', '4 hrs', 0, 4, 0),
  after('1_day', '1 day', 1, 0, 0),
  after('2_days', '2 days', 2, 0, 0),
  after('1_week', '1 week', 7, 0, 0),
  {id: 'cancel', text: 'Cancel', icon: 'Delete_T'},
];
