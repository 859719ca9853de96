import {Alert, AppState, type AppStateStatus} from 'react-native';
import {showAlert} from './alert.android';

/** The visible dialog. As on Android, a new one replaces it, and one opened in the background is lost. */
let seen: Parameters<typeof Alert.alert> | undefined;
const dismiss = () => {
  const [, , , options] = seen ?? [];
  seen = undefined;
  options?.onDismiss?.();
};
jest.spyOn(Alert, 'alert').mockImplementation((...dialog) => {
  if (AppState.currentState !== 'active') return;
  dismiss();
  seen = dialog;
});
const press = () => {
  const [, , buttons] = seen ?? [];
  seen = undefined;
  buttons?.[0].onPress?.();
};
const onAppStateChange = jest.mocked(AppState.addEventListener).mock.lastCall![1];
const setAppState = (state: AppStateStatus) => {
  AppState.currentState = state;
  onAppStateChange(state);
};
beforeAll(() => setAppState('active'));

test('each dialog is answered once, even if the app was in the background', () => {
  const answers: string[] = [];
  const ask = (title: string) =>
    showAlert(title, '', [{text: 'OK', onPress: () => answers.push(title)}], {
      onDismiss: () => answers.push(`${title} dismissed`),
    });
  ask('refused');
  ask('expired');
  expect(seen?.[0]).toBe('refused');
  press();
  expect(seen?.[0]).toBe('expired');

  setAppState('background');
  dismiss(); // Android closes the dialog together with the app's screen
  ask('late');
  setAppState('active');
  setAppState('background');
  setAppState('active');
  press();
  press();
  expect(answers).toEqual(['refused', 'expired', 'late']);
  expect(seen).toBeUndefined();
});

test('a double tap opens one dialog', () => {
  const leave = jest.fn();
  for (const question of ['Leave?', 'Leave?', 'Stay?', 'Stay?']) showAlert(question, '', [{onPress: leave}]);
  press();
  expect(seen?.[0]).toBe('Stay?');
  press();
  expect(leave).toHaveBeenCalledTimes(2);
  expect(seen).toBeUndefined();
});

test('dismissing a cancelable dialog calls its callback and shows the next dialog', () => {
  const dismissed = jest.fn();
  showAlert('first', '', undefined, {cancelable: true, onDismiss: dismissed});
  showAlert('second');
  dismiss();
  expect(dismissed).toHaveBeenCalledTimes(1);
  expect(seen?.[0]).toBe('second');
});
