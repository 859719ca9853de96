import {useEffect, useState, useSyncExternalStore} from 'react';
import {AppState} from 'react-native';
import {today, type CalendarDay} from '@/lib/days';
import {onTimeZoneChange, timeZoneId} from '@/platform/timeZone';

const MINUTE_MS = 60_000;

/** Returns the result of `read`, updated every minute and when the app returns to the foreground. */
function useEachMinute<T>(read: () => T): T {
  const [value, setValue] = useState(read);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const wait = () => {
      timer = setTimeout(readAgain, MINUTE_MS - (Date.now() % MINUTE_MS));
    };
    const readAgain = () => {
      setValue(read);
      wait();
    };
    wait();
    const subscription = AppState.addEventListener('change', state => state === 'active' && setValue(read));
    return () => {
      clearTimeout(timer);
      subscription.remove();
    };
  }, [read]);
  return value;
}

const clock = () => new Date();

/**
 * Renders the component again when the phone has moved to another time zone. Each component that shows a time
 * needs this, or one of the hooks below.
 */
export const useTimeZone = () => useSyncExternalStore(onTimeZoneChange, timeZoneId);
/** Returns the current time, updated every minute. */
export const useMinute = (): Date => useEachMinute(clock);
/** Returns the current day. The component renders again at midnight, so that "Today" becomes "Yesterday". */
export function useToday(): CalendarDay {
  useTimeZone();
  return useEachMinute(today);
}
