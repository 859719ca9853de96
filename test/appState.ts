import {AppState, type AppStateStatus} from 'react-native';

/** Simulates that the user leaves the app or returns to it. */
export function changeAppState(state: AppStateStatus) {
  AppState.currentState = state;
  for (const [, listener] of [...jest.mocked(AppState.addEventListener).mock.calls]) listener(state);
}
