import {useMemo} from 'react';
import {useShareIntent} from 'expo-share-intent';
import {sharedFile, sharedText, type SharedItem} from './sharedItem';

export type {SharedItem} from './sharedItem';

/** The items shared last, for as long as the caller is mounted, and how to forget them. */
export function useSharedItems(): {items: SharedItem[]; forget: () => void} {
  const {hasShareIntent, shareIntent, resetShareIntent} = useShareIntent({resetOnBackground: false});
  const items = useMemo(() => {
    if (!hasShareIntent) return [];
    const {files, text} = shareIntent;
    if (!files?.length) return [sharedText(text ?? '')];
    return files.map(({path, mimeType, fileName}) =>
      // plugins/shareExtension.js puts the text that came with files among them.
      mimeType === 'text' ? sharedText(fileName) : sharedFile(path, fileName, mimeType),
    );
  }, [hasShareIntent, shareIntent]);
  return {items, forget: resetShareIntent};
}
