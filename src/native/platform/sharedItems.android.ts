import {requireNativeModule} from 'expo';
import {useEffect, useState} from 'react';
import {emptyItem, sharedFile, sharedText, type SharedItem} from './sharedItem';

export type {SharedItem} from './sharedItem';

/** The app's own module. */
const native = requireNativeModule<{
  /** What was shared last and not taken yet. */
  take(): Promise<({path: string; name: string; type: string | null} | {text: string})[]>;
  addListener(event: 'onShare', listener: () => void): {remove(): void};
}>('SharedItems');

/** The items shared last, for as long as the caller is mounted, and how to forget them. */
export function useSharedItems(): {items: SharedItem[]; forget: () => void} {
  const [items, setItems] = useState<SharedItem[]>([]);
  useEffect(() => {
    const take = async () => {
      try {
        const taken = await native.take();
        if (taken.length === 0) return;
        setItems(
          taken.map(item =>
            'text' in item ? sharedText(item.text) : sharedFile(item.path, item.name, item.type),
          ),
        );
      } catch {
        setItems([emptyItem]); // one of the files can't be read: the user is to hear of it
      }
    };
    void take();
    const listener = native.addListener('onShare', take);
    return () => listener.remove();
  }, []);
  return {items, forget: () => setItems([])};
}
