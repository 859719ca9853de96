import {useCallback, useRef} from 'react';
import {timeUuid} from '@/lib/ids';

/**
 * Returns a function that gives equal requests the same client id. If a response is lost and the user tries
 * again, the server recognises the request by this id and doesn't create a second item.
 */
export function useClientIds(): (request: unknown) => string {
  const ids = useRef(new Map<string, string>());
  return useCallback(request => {
    const key = JSON.stringify(request);
    const id = ids.current.get(key) ?? timeUuid();
    ids.current.set(key, id);
    return id;
  }, []);
}
