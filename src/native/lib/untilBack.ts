import {AppState} from 'react-native';

/** Resolves when the app is visible to the user, which may be at once. */
export const untilBack = () =>
  new Promise<void>(resolve => {
    if (AppState.currentState !== 'background') return resolve();
    const listener = AppState.addEventListener('change', state => {
      if (state !== 'active') return;
      listener.remove();
      resolve();
    });
  });
