import {useMemo} from 'react';
import {useShareIntent} from 'expo-share-intent';

/** What another app shared into this one; what is absent is null. */
export interface SharedItem {
  filePath: string | null;
  text: string | null;
  weblink: string | null;
  mimeType: string | null;
  contentUri: string | null;
  fileName: string | null;
  extension: string | null;
}

const emptyItem: SharedItem = {
  filePath: null,
  text: null,
  weblink: null,
  mimeType: null,
  contentUri: null,
  fileName: null,
  extension: null,
};

/** The items shared last, for as long as the caller is mounted, and how to forget them. */
export function useSharedItems(): {items: SharedItem[]; forget: () => void} {
  const {hasShareIntent, shareIntent, resetShareIntent} = useShareIntent({resetOnBackground: false});
  const items = useMemo(() => {
    if (!hasShareIntent) return [];
    const {files, text, webUrl} = shareIntent;
    if (!files?.length) return [{...emptyItem, text: text ?? null, weblink: webUrl}];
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
