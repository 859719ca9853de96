import {act, renderHook} from '@testing-library/react-native';
import {AppState} from 'react-native';
import {useSharedItems} from './sharedItems';

/** Like iOS, this reports the last shared text whenever the user returns to the app, until it is cleared. */
const mockPhone = {
  link: 'plenvo://dataUrl=plenvoShareKey?nonce=1#text',
  shared: '',
  notify(_: {value: string}) {},
};
jest.mock('expo-linking', () => ({useLinkingURL: () => mockPhone.link}));
const mockEnd = jest.fn();
jest.mock('expo-constants', () => ({expoConfig: {scheme: 'plenvo'}}));
jest.mock('expo-share-intent/build/ExpoShareIntentModule', () => ({
  __esModule: true,
  default: {
    async getShareIntent(link: string) {
      if (!link.includes('#')) mockEnd();
      await null;
      const {shared: text} = mockPhone;
      if (text) mockPhone.notify({value: JSON.stringify({text, type: 'text'})});
    },
    clearShareIntent: () => (mockPhone.shared = ''),
    addListener(name: string, listener: typeof mockPhone.notify) {
      if (name === 'onChange') mockPhone.notify = listener;
      return {remove() {}};
    },
  },
}));

test('each shared text is returned once, and the same text can be shared again', async () => {
  const listen = jest.spyOn(AppState, 'addEventListener');
  const {result} = renderHook(useSharedItems);
  const comeBack = (shared = mockPhone.shared) => {
    mockPhone.shared = shared;
    return act(async () => listen.mock.lastCall![1]('active'));
  };
  const items = () => result.current.items;
  await comeBack('Hello');
  const first = items();
  expect(first.map(({text}) => text)).toEqual(['Hello']);
  await comeBack();
  expect(items()).toBe(first);
  await comeBack('Hello');
  expect(items()).not.toBe(first);
  act(result.current.forget);
  await comeBack();
  expect(items()).toEqual([]);
});

test('a foreign link that looks like a shared item does not crash the app, and sharing still works', async () => {
  mockPhone.link = 'plenvo://dataUrl=';
  const {result, rerender} = renderHook(useSharedItems);
  expect(mockEnd).not.toHaveBeenCalled();
  mockPhone.link = 'plenvo://dataUrl=plenvoShareKey?nonce=2#text';
  mockPhone.shared = 'Hello';
  await act(async () => rerender({}));
  expect(result.current.items).toMatchObject([{text: 'Hello'}]);
});
