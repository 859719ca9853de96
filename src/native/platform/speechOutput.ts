import {getAvailableVoicesAsync, speak, stop} from 'expo-speech';
import {isIOS} from './flags';

const IOS_VOICE = 'com.apple.ttsbundle.Moira-compact';

/** Returns the options for iOS. It doesn't speak at all if the options name a voice that isn't installed. */
const iosOptions = async () => {
  const voices = await getAvailableVoicesAsync().catch(() => []);
  // In the library, 1 is the normal speed. iOS itself would call it 0.5.
  return {rate: 1, voice: voices.some(({identifier}) => identifier === IOS_VOICE) ? IOS_VOICE : undefined};
};

let stops = 0;

/** Reads out a text, after earlier texts that aren't finished yet. */
export async function speakText(text: string) {
  const before = stops;
  const options = isIOS ? await iosOptions() : {volume: 0.5};
  if (before === stops) speak(text, options);
}

export function stopSpeaking() {
  stops++;
  stop().catch(() => undefined);
}
