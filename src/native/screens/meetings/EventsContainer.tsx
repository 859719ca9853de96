import {useCallback, useEffect, useMemo, useState} from 'react';
import {useDispatch, useSelector, useStore} from 'react-redux';
import {LoadFailed} from '@/components/LoadFailed';
import {useBackOnline} from '@/components/useBackOnline';
import {useChange} from '@/components/useChange';
import {useIsInFront} from '@/components/useIsInFront';
import {getUserId} from '@/lib/currentUser';
import {plusDays, today, type CalendarDay} from '@/lib/days';
import {emptyArray} from '@/lib/empty';
import {isPending, type CalendarEvent} from '@/lib/meetings';
import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {isCompleted, type TaskRecord} from '@/lib/tasks';
import {calendarQuery, meetingActions} from '@/store/actions/meetings';
import {taskActions} from '@/store/actions/tasks';
import type {RootState} from '@/store/rootReducer';
import {DayPagerCalendar, type ShownDay} from './DayPagerCalendar';

interface Props {
  base: ShownDay;
  type: boolean;
  contentType?: string;
  todayTapped: () => void;
  dateChanged: (day: CalendarDay) => void;
  dismissCalendar: () => void;
}

/** Loads the meetings of the shown day and the user's tasks. Opens the meeting that the user taps. */
export function EventsContainer({dismissCalendar, ...props}: Props) {
  const dispatch = useDispatch();
  const {getState} = useStore<RootState>();
  const [failedDay, setFailedDay] = useState<CalendarDay>();

  const [hasNoTasks, setNoTasks] = useState(false);

  const getTasks = useCallback(() => {
    const ended = (outcome: string) => outcome !== 'replaced' && setNoTasks(outcome === 'failed');
    dispatch(taskActions.getAllTasks(ended));
  }, [dispatch]);
  const getEvents = useCallback(
    (day: CalendarDay) => {
      setFailedDay(undefined);
      const params = {userId: getUserId()};
      const ended = (outcome: string) => {
        if (outcome === 'failed') setFailedDay(day);
        if (outcome !== 'done') return;
        // Loads the previous and the next day, so that they show at once when the user swipes.
        const {knownDays} = getState().meetingsReducer;
        const unknown = [plusDays(day, 1), plusDays(day, -1)].filter(other => !knownDays[other]);
        if (unknown.length) dispatch(meetingActions.getNearbyDays(unknown.map(calendarQuery)));
      };
      dispatch(meetingActions.getAllEvents(params, calendarQuery(day), ended));
      // The server sends no events when others create or change tasks, so the tasks are loaded with each day.
      getTasks();
    },
    [dispatch, getState, getTasks],
  );
  useEffect(() => getEvents(today()), [getEvents]);

  useBackOnline(() => {
    if (failedDay) getEvents(failedDay);
  });

  const {allTasks, newTask, taskEdited} = useSelector(({meetingsReducer}: RootState) => meetingsReducer);
  const tasks = useMemo(() => {
    const userId = getUserId();
    const isToDo = (task: TaskRecord) => task.assignTo?.[0] === userId && !isCompleted(task);
    return (userId && allTasks?.tasks?.filter(isToDo)) || emptyArray;
  }, [allTasks]);
  useChange(newTask, getTasks);
  useChange(taskEdited, getTasks);
  const isInFront = useIsInFront();
  useChange(isInFront, () => {
    if (isInFront) getTasks();
  });
  // The server sends no event when somebody assigns a task to the user, only a notification. So the tasks are
  // loaded again when the number of notifications increases.
  const bellCount = useSelector(({vantuNotifications}: RootState) => vantuNotifications.nBell);
  useChange(bellCount, before => {
    if (isInFront && bellCount > before) getTasks();
  });

  return (
    <>
      {/* If the day has failed to load, the calendar shows its own button, which also loads the tasks. */}
      {hasNoTasks && !allTasks && !failedDay && <LoadFailed what="The tasks" onRetry={getTasks} />}
      <DayPagerCalendar
        {...props}
        tasks={tasks}
        failedDay={failedDay}
        eventTapped={openMeeting}
        getEvents={getEvents}
        pagesTouched={dismissCalendar}
      />
    </>
  );
}

/** Opens a meeting. A meeting request opens in the editor, because the user answers it there. */
function openMeeting(event: CalendarEvent) {
  if (isPending(event)) navigate(ROUTE_NAMES.NEW_MEETING, {isNewMeeting: false, event});
  else navigate(ROUTE_NAMES.MEETING_DETAILS, {eventId: event.eventId, event});
}
