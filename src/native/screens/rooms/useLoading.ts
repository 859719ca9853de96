import {useCallback, useEffect, useState} from 'react';
import {useBackOnline} from '@/components/useBackOnline';
import type {OnEnd} from '@/store/reducer';

/** Asks at the start, after a failure again once there is a connection, and whenever `load` is called. */
export function useLoading(ask: (onEnd: OnEnd) => void) {
  const [hasFailed, setFailed] = useState(false);
  const load = useCallback(() => {
    setFailed(false);
    ask(outcome => setFailed(outcome === 'failed'));
  }, [ask]);
  useEffect(load, [load]);
  useBackOnline(() => {
    if (hasFailed) load();
  });
  return {hasFailed, load};
}
