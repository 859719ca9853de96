import {render, screen} from '@testing-library/react-native';
import {StyleSheet} from 'react-native';
import {travelTo} from '../../../../test/timeZone';
import {DayTimelineView} from './DayTimelineView';
import {CALENDAR_HOUR_HEIGHT} from './packEvents';

test('a meeting moves to its new local time when the user returns in another time zone', async () => {
  const start = Date.UTC(2026, 4, 20, 15);
  const events = [{eventId: 'm', title: 'Sync', duration: {start, end: start + 3_600_000}}];
  render(
    <DayTimelineView day="2026-05-20" events={events} width={300} isLoading={false} eventTapped={() => {}} />,
  );
  const hour = (name: string) =>
    StyleSheet.flatten(screen.getByRole('button', {name}).props.style).top / CALENDAR_HOUR_HEIGHT;
  expect(hour('Sync, 3:00 PM')).toBeCloseTo(15);
  await travelTo('America/New_York');
  expect(hour('Sync, 11:00 AM')).toBeCloseTo(11);
});
