import {useMemo} from 'react';
import {useShareIntent} from 'expo-share-intent';
import {emptyItem, type SharedItem} from './sharedItem';

export type {SharedItem} from './sharedItem';

/** The items shared last, for as long as the caller is mounted, and how to forget them. */
export function useSharedItems(): {items: SharedItem[]; forget: () => void} {
  const {hasShareIntent, shareIntent, resetShareIntent} = useShareIntent({resetOnBackground: false});
  const items = useMemo(() => {
    if (!hasShareIntent) return [];
    const {files, text, webUrl} = shareIntent;
    if (!files?.length) {
      // A text that only mentions a link is more than that link.
      const weblink = webUrl && webUrl === text?.trim() ? webUrl : null;
      return [{...emptyItem, text: text ?? null, weblink}];
    }
    return files.map(({path, mimeType, fileName}) => ({
      ...emptyItem,
      filePath: path,
      contentUri: path.startsWith('content:') ? path : null,
      mimeType,
      fileName,
      extension: fileName?.includes('.') ? fileName.slice(fileName.lastIndexOf('.') + 1) : null,
    }));
  }, [hasShareIntent, shareIntent]);
  return {items, forget: resetShareIntent};
}
