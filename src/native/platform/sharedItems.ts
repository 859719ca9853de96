import {useEffect, useState} from 'react';
import {useLinkingURL} from 'expo-linking';
import {useShareIntent, type ShareIntent} from 'expo-share-intent';
import {emptyItem, sharedFile, sharedText, type SharedItem} from './sharedItem';

export type {SharedItem} from './sharedItem';

/**
 * Matches the URL with which the share extension opens the app. The library would crash the app for an
 * incomplete URL.
 */
const FROM_EXTENSION = /^(\w+):\/\/dataUrl=\1ShareKey\b.*#(media|text)$/;

/** Returns the items that another app has shared last, and a function that removes them. */
export function useSharedItems(): {items: SharedItem[]; forget: () => void} {
  const disabled = !FROM_EXTENSION.test(useLinkingURL() ?? '');
  const {hasShareIntent, shareIntent, resetShareIntent} = useShareIntent({
    resetOnBackground: false,
    disabled,
  });
  const [items, setItems] = useState<SharedItem[]>([]);
  useEffect(() => {
    if (!hasShareIntent) return;
    setItems(itemsOf(shareIntent));
    // Otherwise the library returns the same items again whenever the user comes back to the app.
    resetShareIntent();
  }, [hasShareIntent, shareIntent, resetShareIntent]);
  return {items, forget: () => setItems([])};
}

function itemsOf({files, text}: ShareIntent): SharedItem[] {
  if (!files?.length) return [sharedText(text ?? '')];
  return files.map(({path, mimeType, fileName}) => {
    // `plugins/shareExtension.js` also adds texts and unreadable items to the list of files.
    if (mimeType === 'unreadable') return emptyItem;
    return mimeType === 'text' ? sharedText(fileName) : sharedFile(path, fileName, mimeType);
  });
}
