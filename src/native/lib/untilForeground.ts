import {AppState} from 'react-native';

/** Resolves when the app is in the foreground. If it already is, resolves at once. */
export const untilForeground = () =>
  new Promise<void>(resolve => {
    if (AppState.currentState !== 'background') return resolve();
    const listener = AppState.addEventListener('change', state => {
      if (state !== 'active') return;
      listener.remove();
      resolve();
    });
  });
