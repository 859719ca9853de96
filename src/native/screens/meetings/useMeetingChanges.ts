import {useSelector} from 'react-redux';
import {useAppReturn} from '@/components/useAppReturn';
import {useChange} from '@/components/useChange';
import type {CalendarEvent} from '@/lib/meetings';
import type {RootState} from '@/store/rootReducer';

interface Reactions {
  /** Called when the meeting may have changed. */
  onChanged: () => void;
  onCancelled: () => void;
}

/** Reports changes that others make to a meeting while it is open. */
export function useMeetingChanges(
  {eventId, recurrence}: Pick<CalendarEvent, 'eventId' | 'recurrence'>,
  {onChanged, onCancelled}: Reactions,
) {
  const eventChanged = useSelector(({meetingsReducer}: RootState) => meetingsReducer.eventChanged);
  useChange(eventChanged, () => {
    const {meeting, isCancelled = false} = eventChanged ?? {};
    const isThis = meeting?.eventId === eventId;
    if (isThis && isCancelled) onCancelled();
    // A socket event about a series contains only one of its dates, so the shown date may have changed, too.
    else if (!meeting || isThis || (meeting.recurrence && recurrence)) onChanged();
  });
  useAppReturn(onChanged);
}
