import {requireNativeModule} from 'expo';
import {getPendingResultAsync} from 'expo-image-picker';
import {useEffect, useState} from 'react';
import {lastStep, plainPath} from './filePaths';
import {emptyItem, sharedFile, sharedText, type SharedItem} from './sharedItem';

export type {SharedItem} from './sharedItem';

/** The app's own module. */
const native = requireNativeModule<{
  /** What was shared last and not taken yet. */
  take(): Promise<({path: string; name: string; type: string | null} | {text: string})[]>;
  addListener(event: 'onShare', listener: () => void): {remove(): void};
}>('SharedItems');

/** What was taken with the camera while Android had ended the app, and with it the chat that it was meant for. */
async function strandedPictures(): Promise<SharedItem[]> {
  const result = await getPendingResultAsync();
  const assets = (result && 'assets' in result && result.assets) || [];
  return assets.map(({uri, fileName, mimeType = null}) => {
    const path = plainPath(uri);
    return sharedFile(path, fileName ?? lastStep(path), mimeType);
  });
}

/** The items shared last, for as long as the caller is mounted, and how to forget them. */
export function useSharedItems(): {items: SharedItem[]; forget: () => void} {
  const [items, setItems] = useState<SharedItem[]>([]);
  useEffect(() => {
    const take = async () => {
      try {
        const taken = (await native.take()).map(item =>
          'text' in item ? sharedText(item.text) : sharedFile(item.path, item.name, item.type),
        );
        const offered = taken.length > 0 ? taken : await strandedPictures();
        if (offered.length > 0) setItems(offered);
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
