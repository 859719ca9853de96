import {ExpoSpeechRecognitionModule as recognition} from 'expo-speech-recognition';
import {isWeb} from './flags';

interface Listeners {
  onStart: () => void;
  /** It ended, by itself, when told to, or by an error. */
  onEnd: () => void;
  /** What was understood so far, the likeliest text first. */
  onTexts: (texts: string[], isFinal: boolean) => void;
  /** How loud the speaker is, from -2 to 10. */
  onVolume: (value: number) => void;
}

/** Tells about the speech recognition; returns how to stop listening to it. */
export function listenToRecognition({onStart, onEnd, onTexts, onVolume}: Listeners): () => void {
  const subscriptions = [
    recognition.addListener('start', onStart),
    recognition.addListener('end', onEnd),
    recognition.addListener('error', onEnd),
    recognition.addListener('result', ({results, isFinal}) =>
      onTexts(
        results.map(({transcript}) => transcript),
        isFinal,
      ),
    ),
    recognition.addListener('volumechange', ({value}) => onVolume(value)),
  ];
  return () => subscriptions.forEach(subscription => subscription.remove());
}

/** Asks for the microphone where needed. An utterance ends after `silenceMs` of silence. */
export async function startRecognition(lang: string, silenceMs: number, isWanted: () => boolean) {
  // A browser asks by itself, once it listens.
  const {granted} = isWeb ? {granted: true} : await recognition.requestPermissionsAsync();
  if (!isWanted()) return;
  if (!granted) throw new Error('The microphone may not be used');
  recognition.start({
    lang,
    interimResults: true,
    androidIntentOptions: {EXTRA_SPEECH_INPUT_POSSIBLY_COMPLETE_SILENCE_LENGTH_MILLIS: silenceMs},
    volumeChangeEventOptions: {enabled: true, intervalMillis: 200},
  });
}

export const stopRecognition = () => recognition.stop();
/** Stops without a result. */
export const abortRecognition = () => recognition.abort();
export const isRecognizing = async () => (await recognition.getStateAsync()) === 'recognizing';
