import {speak} from 'expo-speech';
import * as flags from './flags';
import {speakText} from './speechOutput';

jest.mock('expo-speech', () => ({speak: jest.fn(), getAvailableVoicesAsync: async () => []}));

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
