import {useSelector} from 'react-redux';
import {useAppReturn} from '@/components/useAppReturn';
import {useChange} from '@/components/useChange';
import type {CalendarEvent} from '@/lib/meetings';
import type {RootState} from '@/store/rootReducer';

interface Reactions {
  /** It may have. */
  onChanged: () => void;
  onCancelled: () => void;
}

/** Acts on what others do to a meeting while it is open. */
export function useMeetingChanges(
  {eventId, recurrence}: Pick<CalendarEvent, 'eventId' | 'recurrence'>,
  {onChanged, onCancelled}: Reactions,
) {
  const eventChanged = useSelector(({meetingsReducer}: RootState) => meetingsReducer.eventChanged);
  useChange(eventChanged, () => {
    const {meeting, isCancelled = false} = eventChanged ?? {};
    const isThis = meeting?.eventId === eventId;
    if (isThis && isCancelled) onCancelled();
    // A series tells of one of its times for all.
    else if (!meeting || isThis || (meeting.recurrence && recurrence)) onChanged();
  });
  useAppReturn(onChanged);
}
