import type {AlertButton} from 'react-native';
import {requestPermissions} from './permissions';

/** An Android phone: what the user answers, how often they have refused, and what they have seen. */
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
  ['allows the rough place', {answer: 'rough'}, 'granted', ['Precise or approximate?']],
  ['has allowed the rough place', {place: 'rough'}, 'granted', []],
  ['refuses', {}, 'denied', ['Precise or approximate?']],
  [
    'has refused once, and allows it now',
    {answer: 'exact', refusals: 1},
    'granted',
    ['Location Access Required', 'Precise or approximate?'],
  ],
  ['has refused for good', {refusals: 2}, 'never_ask_again', []],
])('whoever %s', async (_, user, answer, seen) => {
  Object.assign(mockPhone, {answer: '', refusals: 0, place: '', seen: []}, user);
  expect(await requestPermissions('location')).toEqual({location: answer});
  expect(mockPhone.seen).toEqual(seen);
});
