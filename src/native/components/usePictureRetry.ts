import {useEffect, useRef} from 'react';
import {socketState} from '@/lib/socketState';

/**
 * Calls `retry` when the socket connection opens, if a picture has failed to load. The reason may be that the
 * server couldn't be reached.
 */
export function usePictureRetry(hasFailed: boolean, retry: () => void) {
  const latest = useRef(retry);
  latest.current = retry;
  useEffect(() => {
    if (hasFailed) return socketState.onChange(change => change === 'opened' && latest.current());
  }, [hasFailed]);
}
