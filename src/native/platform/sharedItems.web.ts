import {useEffect, useState} from 'react';
import {emptyItem, type SharedItem} from './sharedItem';

export type {SharedItem} from './sharedItem';

const EVENT = 'shared-items';

/**
 * Other apps can't share items with the browser build. To try out sharing there, dispatch an event with the
 * items: `dispatchEvent(new CustomEvent('shared-items', {detail: [{text: 'Hello'}]}))`.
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
