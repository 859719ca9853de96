import {useEffect, useState} from 'react';
import {AppState} from 'react-native';
import {today, type Day} from '@/lib/days';

const MINUTE_MS = 60_000;

/** Read anew with every minute and when the app comes back to the front. */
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

/** The clock, to the minute. */
export const useMinute = (): Date => useEachMinute(clock);
/** What is drawn with it is drawn again at midnight: "Today" becomes "Yesterday". */
export const useToday = (): Day => useEachMinute(today);
