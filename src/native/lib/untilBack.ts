import {AppState} from 'react-native';

/** Ends at once if the user has the app before them, else when they open it. */
export const untilBack = () =>
  new Promise<void>(resolve => {
    if (AppState.currentState !== 'background') return resolve();
    const listener = AppState.addEventListener('change', state => {
      if (state !== 'active') return;
      listener.remove();
      resolve();
    });
  });
