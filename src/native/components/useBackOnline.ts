import {useEffect, useRef} from 'react';
import {onReachability} from '@/platform/reachability';

/**
 * Calls `act` whenever the phone comes online. If it is online already, also calls `act` when the component
 * mounts.
 */
export function useBackOnline(act: () => void) {
  const latest = useRef(act);
  latest.current = act;
  useEffect(() => onReachability(isOnline => isOnline && latest.current()), []);
}
