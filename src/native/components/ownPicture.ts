import {useSyncExternalStore} from 'react';

let mark = Date.now();
const listeners = new Set<() => void>();

function listen(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/**
 * Call this when the user's profile picture has changed. Its URL stays the same, so caches must be bypassed.
 */
export function ownPictureChanged() {
  mark++;
  listeners.forEach(notify => notify());
}

/**
 * Returns a number that changes with every new profile picture and every start of the app. Added to the URL
 * of the picture, it bypasses caches.
 */
export const useOwnPictureMark = () => useSyncExternalStore(listen, () => mark);
