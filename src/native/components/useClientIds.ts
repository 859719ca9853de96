import {useCallback, useRef} from 'react';
import {timeUuid} from '@/lib/ids';

/** Gives the same wish the same id at every try: a lost answer is no refusal, and the server may have done it. */
export function useClientIds(): (wish: unknown) => string {
  const ids = useRef(new Map<string, string>());
  return useCallback(wish => {
    const key = JSON.stringify(wish);
    const id = ids.current.get(key) ?? timeUuid();
    ids.current.set(key, id);
    return id;
  }, []);
}
