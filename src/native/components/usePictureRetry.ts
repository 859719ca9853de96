import {useEffect, useRef} from 'react';
import {socketState} from '@/lib/socketState';

/**
 * If a picture has failed to load, calls `retry` after the next sync. The picture may have failed because the
 * server couldn't be reached.
 */
export function usePictureRetry(hasFailed: boolean, retry: () => void) {
  const latest = useRef(retry);
  latest.current = retry;
  useEffect(() => {
    if (hasFailed) return socketState.onChange(change => change === 'caught up' && latest.current());
  }, [hasFailed]);
}
