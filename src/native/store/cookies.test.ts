import {NativeModules} from 'react-native';
import {FileUploader} from '@/outbox/FileUploader';
import {HttpMethod, invokeAPICall} from './api';
import {botServer} from './assistant/config';
import {endSession} from './session';

// Sends the requests as on a phone: through React Native's `XMLHttpRequest` and its native module.
jest.mock('axios', () => {
  globalThis.XMLHttpRequest = jest.requireActual('react-native/Libraries/Network/XMLHttpRequest').default;
  return jest.requireActual('axios');
});
jest.unmock('@/platform/cookies');

/** For each request, whether the phone's HTTP client uses cookies for it. */
const mockCookies: boolean[] = [];
jest.mock('react-native/Libraries/Network/RCTNetworking', () => ({
  __esModule: true,
  default: {
    addListener: () => ({remove() {}}),
    sendRequest: (...parts: unknown[]) => mockCookies.push(parts.at(-1) as boolean),
  },
}));

test('requests neither send nor store cookies', async () => {
  void invokeAPICall({url: 'x', method: HttpMethod.GET});
  void botServer.get('http://bot/x');
  new FileUploader({name: 'me.png', uri: ''}, 'u1', 'profile', 'token').start();
  await new Promise(setImmediate);
  expect(mockCookies).toEqual([false, false, false]);
});

test('the cookies of pictures and web pages are deleted when the session ends', () => {
  const clearCookies = (NativeModules.Networking.clearCookies = jest.fn());
  endSession();
  expect(clearCookies).toHaveBeenCalled();
});
