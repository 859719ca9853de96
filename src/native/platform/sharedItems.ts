import {useEffect, useState} from 'react';
import {useLinkingURL} from 'expo-linking';
import {useShareIntent, type ShareIntent} from 'expo-share-intent';
import {sharedFile, sharedText, type SharedItem} from './sharedItem';

export type {SharedItem} from './sharedItem';

/** The address by which our share extension opens the app. One that only begins like it makes the library end the app. */
const FROM_EXTENSION = /^(\w+):\/\/dataUrl=\1ShareKey\b.*#(media|text)$/;

/** The items shared last, for as long as the caller is mounted, and how to forget them. */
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
    // Otherwise the library tells of it again whenever the app returns, as if it had been shared once more.
    resetShareIntent();
  }, [hasShareIntent, shareIntent, resetShareIntent]);
  return {items, forget: () => setItems([])};
}

function itemsOf({files, text}: ShareIntent): SharedItem[] {
  if (!files?.length) return [sharedText(text ?? '')];
  return files.map(({path, mimeType, fileName}) =>
    // plugins/shareExtension.js puts the text that came with files among them.
    mimeType === 'text' ? sharedText(fileName) : sharedFile(path, fileName, mimeType),
  );
}
