import {useEffect, useRef} from 'react';
import {AppState} from 'react-native';

/**
 * Calls `act` whenever the app returns to the foreground. Use it to load data again, because the app receives
 * no events from the server while it is in the background.
 */
export function useAppReturn(act: () => void) {
  const latest = useRef(act);
  latest.current = act;
  useEffect(() => {
    const subscription = AppState.addEventListener('change', state => state === 'active' && latest.current());
    return () => subscription.remove();
  }, []);
}
