import {getAvailableVoicesAsync, speak, stop} from 'expo-speech';
import {isIOS} from './flags';

const IOS_VOICE = 'com.apple.ttsbundle.Moira-compact';

/** An iPhone refuses to speak with a voice that it doesn't have. */
const iosOptions = async () => {
  const voices = await getAvailableVoicesAsync().catch(() => []);
  // A rate of 1 is the phone's usual one, which it counts as 0.5 itself.
  return {rate: 1, voice: voices.some(({identifier}) => identifier === IOS_VOICE) ? IOS_VOICE : undefined};
};

let stops = 0;

/** Reads a text out, after those that are still being read. */
export async function speakText(text: string) {
  const before = stops;
  const options = isIOS ? await iosOptions() : {volume: 0.5};
  if (before === stops) speak(text, options);
}

export function stopSpeaking() {
  stops++;
  stop().catch(() => undefined);
}
