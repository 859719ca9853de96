import {useEffect, useRef} from 'react';
import {onBackOnline} from '@/lib/onBackOnline';

/** Does the same as `onBackOnline`, while the component is mounted. */
export function useBackOnline(act: () => void) {
  const latest = useRef(act);
  latest.current = act;
  useEffect(() => onBackOnline(() => latest.current()), []);
}
