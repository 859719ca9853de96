import {useEffect, useRef} from 'react';
import {AppState} from 'react-native';

/** Acts whenever the app comes back to the front: nobody has told it of changes meanwhile. */
export function useAppReturn(act: () => void) {
  const latest = useRef(act);
  latest.current = act;
  useEffect(() => {
    const subscription = AppState.addEventListener('change', state => state === 'active' && latest.current());
    return () => subscription.remove();
  }, []);
}
