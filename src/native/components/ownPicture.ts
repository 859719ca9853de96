import {useSyncExternalStore} from 'react';

let mark = Date.now();
const listeners = new Set<() => void>();

function listen(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** The signed-in user's picture has another look, under the address that caches know already. */
export function ownPictureChanged() {
  mark++;
  listeners.forEach(tell => tell());
}

/** Another number for every picture that the user has uploaded, and for every start of the app. */
export const useOwnPictureMark = () => useSyncExternalStore(listen, () => mark);
