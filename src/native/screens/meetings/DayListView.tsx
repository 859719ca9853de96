import {memo, useMemo} from 'react';
import {ScrollView, StyleSheet} from 'react-native';
import {Boundary, CantBeShown} from '@/components/Boundary';
import {Loader} from '@/components/Loader';
import {MeetingCard} from '@/components/schedule/MeetingCard';
import {TaskCard} from '@/components/schedule/TaskCard';
import type {CalendarEvent} from '@/lib/meetings';
import type {TaskRecord} from '@/lib/tasks';
import {openListedTask} from './openListedTask';

interface Props {
  events: readonly CalendarEvent[];
  tasks: readonly TaskRecord[];
  width: number;
  /** Whether the first load of the day is still running. */
  isLoading: boolean;
  eventTapped: (event: CalendarEvent) => void;
}

/** Removes meetings that the server has sent twice. */
function withoutRepeats(events: readonly CalendarEvent[]): CalendarEvent[] {
  const seen = new Set<string>();
  return events.filter(({mrIdOrEventId}) => {
    if (!mrIdOrEventId) return true;
    const isNew = !seen.has(mrIdOrEventId);
    seen.add(mrIdOrEventId);
    return isNew;
  });
}

/** The value by which the meetings of a day are sorted: their start, or 0 for all-day meetings. */
const rank = ({isAllDay, duration}: CalendarEvent) => (isAllDay || !duration ? 0 : duration.start);

/** Shows the meetings of one day and the user's tasks as cards. */
export const DayListView = memo(function DayListView({events, tasks, width, isLoading, eventTapped}: Props) {
  const meetings = useMemo(
    () => withoutRepeats(events).sort((one, other) => rank(one) - rank(other)),
    [events],
  );
  return (
    <ScrollView style={{width}} contentContainerStyle={styles.content}>
      {isLoading ? (
        <Loader />
      ) : (
        <>
          {meetings.map(event => (
            <Boundary key={event.eventId} instead={<CantBeShown what="meeting" />}>
              <MeetingCard event={event} onPress={eventTapped} />
            </Boundary>
          ))}
          {tasks.map(task => (
            <Boundary key={task.id} instead={<CantBeShown what="task" />}>
              <TaskCard task={task} onPress={openListedTask} />
            </Boundary>
          ))}
        </>
      )}
    </ScrollView>
  );
});

const styles = StyleSheet.create({content: {paddingHorizontal: 10, paddingBottom: 90}});
