import {speak, stop} from 'expo-speech';
import * as flags from './flags';
import {speakText} from './speechOutput';

jest.mock('expo-speech', () => ({
  speak: jest.fn(),
  stop: jest.fn(async () => {}),
  getAvailableVoicesAsync: async () => [],
}));
let mockUnplugHeadphones: () => void;
jest.mock('./headphones', () => ({
  onHeadphonesGone: (listener: () => void) => (mockUnplugHeadphones = listener),
}));

test.each<[string, (language?: string) => string]>([
  ['iOS', (language = 'de-DE') => language],
  // Android takes "en-US" for the name of an unknown language.
  ['Android', language => (language === 'en' ? language : 'de')],
])('on a German phone with %s, the English answers have an English voice', async (system, voiceFor) => {
  jest.replaceProperty(flags, 'isIOS', system === 'iOS');
  await speakText('You have two meetings');
  const [, options] = jest.mocked(speak).mock.lastCall!;
  expect(voiceFor(options?.language)).toMatch(/^en/);
});

test('on Android, the assistant stops speaking when the headphones are taken off', () => {
  mockUnplugHeadphones();
  expect(stop).toHaveBeenCalledTimes(1);
});
