import {useEffect, useRef} from 'react';
import {onReachability} from '@/platform/reachability';

/** Acts whenever the phone has a connection again, and once at the start when it has one. */
export function useBackOnline(act: () => void) {
  const latest = useRef(act);
  latest.current = act;
  useEffect(() => onReachability(isOnline => isOnline && latest.current()), []);
}
