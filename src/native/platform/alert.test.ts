import {Alert, AppState, type AppStateStatus} from 'react-native';
import {showAlert} from './alert.android';

/** The dialog that can be seen. A new one takes the place of the last; one that comes while the app is away is lost. */
let seen: Parameters<typeof Alert.alert> | undefined;
const takeAway = () => {
  const [, , , options] = seen ?? [];
  seen = undefined;
  options?.onDismiss?.();
};
jest.spyOn(Alert, 'alert').mockImplementation((...dialog) => {
  if (AppState.currentState !== 'active') return;
  takeAway();
  seen = dialog;
});
const press = () => {
  const [, , buttons] = seen ?? [];
  seen = undefined;
  buttons?.[0].onPress?.();
};
const heard = jest.mocked(AppState.addEventListener).mock.lastCall![1];
const turn = (state: AppStateStatus) => {
  AppState.currentState = state;
  heard(state);
};
beforeAll(() => turn('active'));

test('each dialog is answered once, whatever comes between', () => {
  const told: string[] = [];
  const ask = (title: string) =>
    showAlert(title, '', [{text: 'OK', onPress: () => told.push(title)}], {
      onDismiss: () => told.push(`${title} dismissed`),
    });
  ask('refused');
  ask('expired');
  expect(seen?.[0]).toBe('refused');
  press();
  expect(seen?.[0]).toBe('expired');

  turn('background');
  takeAway(); // with the app's screen
  ask('late');
  turn('active');
  turn('background');
  turn('active');
  press();
  press();
  expect(told).toEqual(['refused', 'expired', 'late']);
  expect(seen).toBeUndefined();
});

test('who taps twice is asked once', () => {
  const leave = jest.fn();
  for (const question of ['Leave?', 'Leave?', 'Stay?', 'Stay?']) showAlert(question, '', [{onPress: leave}]);
  press();
  expect(seen?.[0]).toBe('Stay?');
  press();
  expect(leave).toHaveBeenCalledTimes(2);
  expect(seen).toBeUndefined();
});

test('a dialog that may be dismissed tells so, and makes room', () => {
  const dismissed = jest.fn();
  showAlert('first', '', undefined, {cancelable: true, onDismiss: dismissed});
  showAlert('second');
  takeAway();
  expect(dismissed).toHaveBeenCalledTimes(1);
  expect(seen?.[0]).toBe('second');
});
