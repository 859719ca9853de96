import {useEffect, useRef} from 'react';
import {onReachability} from '@/platform/reachability';

/** Calls `act` whenever the phone comes online, and at first if it is online already. */
export function useBackOnline(act: () => void) {
  const latest = useRef(act);
  latest.current = act;
  useEffect(() => onReachability(isOnline => isOnline && latest.current()), []);
}
