import type {AlertButton} from 'react-native';
import {requestPermissions} from './permissions';

/**
 * The simulated phone: how the user answers the next dialog (an empty string refuses), how often they have
 * refused, which location is allowed, and which dialogs they have seen.
 */
const mockPhone = {answer: '', refusals: 0, place: '', seen: [] as string[]};

jest.mock('./flags', () => ({isAndroid: true}));
jest.mock('expo-audio', () => ({}));
jest.mock('./alert', () => ({
  showAlert(title: string, _: string, [button]: AlertButton[]) {
    mockPhone.seen.push(title);
    button.onPress?.();
  },
}));
jest.mock('expo-location', () => {
  const state = async () => ({
    granted: !!mockPhone.place,
    canAskAgain: mockPhone.refusals < 2,
    status: mockPhone.place ? 'granted' : mockPhone.refusals ? 'denied' : 'undetermined',
  });
  return {
    getForegroundPermissionsAsync: state,
    requestForegroundPermissionsAsync() {
      if (mockPhone.refusals < 2) {
        mockPhone.seen.push('Precise or approximate?');
        if (mockPhone.answer) mockPhone.place = mockPhone.answer;
        else mockPhone.refusals++;
      }
      return state();
    },
  };
});

test.each([
  ['allows the approximate location', {answer: 'rough'}, 'granted', ['Precise or approximate?']],
  ['has already allowed the approximate location', {place: 'rough'}, 'granted', []],
  ['refuses', {}, 'denied', ['Precise or approximate?']],
  [
    'has refused once, and allows it now',
    {answer: 'exact', refusals: 1},
    'granted',
    ['Location Access Required', 'Precise or approximate?'],
  ],
  ['has refused permanently', {refusals: 2}, 'never_ask_again', []],
])('a user who %s only sees the necessary dialogs', async (_, user, answer, seen) => {
  Object.assign(mockPhone, {answer: '', refusals: 0, place: '', seen: []}, user);
  expect(await requestPermissions('location')).toEqual({location: answer});
  expect(mockPhone.seen).toEqual(seen);
});
