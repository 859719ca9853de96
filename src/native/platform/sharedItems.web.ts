import {useEffect, useState} from 'react';
import {emptyItem, type SharedItem} from './sharedItem';

export type {SharedItem} from './sharedItem';

const EVENT = 'shared-items';

/**
 * Other apps can't share into the browser build. What an event of this name hands in as its `detail` takes the same
 * road, so that it can be tried there: `dispatchEvent(new CustomEvent('shared-items', {detail: [{text: 'Hello'}]}))`.
 */
export function useSharedItems(): {items: SharedItem[]; forget: () => void} {
  const [items, setItems] = useState<SharedItem[]>([]);
  useEffect(() => {
    const receive = ({detail}: CustomEventInit<Partial<SharedItem>[]>) =>
      setItems((detail ?? []).map(item => ({...emptyItem, ...item})));
    window.addEventListener(EVENT, receive as EventListener);
    return () => window.removeEventListener(EVENT, receive as EventListener);
  }, []);
  return {items, forget: () => setItems([])};
}
