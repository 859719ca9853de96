import {useEffect, useState} from 'react';
import {AppState} from 'react-native';

const MINUTE_MS = 60_000;

/** The clock, read anew with every minute and when the app comes back to the front. */
export function useMinute(): Date {
  const [now, setNow] = useState(() => new Date());
  useEffect(() => {
    const read = () => setNow(new Date());
    const timer = setTimeout(read, MINUTE_MS - (Date.now() % MINUTE_MS));
    const subscription = AppState.addEventListener('change', state => state === 'active' && read());
    return () => {
      clearTimeout(timer);
      subscription.remove();
    };
  }, [now]);
  return now;
}
