import {textOf} from '@/lib/fromOthers';
import {keyValue} from '@/platform/keyValue';
import {speakText, stopSpeaking} from '@/platform/speechOutput';
import {answerParts} from '../messageParts';

/** Where the phone keeps whether the assistant is mute: "true", "false", or nothing, which counts as mute. */
export const TTS_STATUS = 'TTS_STATUS';

export const getAsyncStorageValue = (key: string): Promise<string | undefined> =>
  keyValue.get(key).then(
    value => value ?? undefined,
    () => undefined,
  );

export function setAsyncStorageValue(key: string, value: unknown) {
  keyValue.set(key, String(value)).catch(() => undefined);
}

/** The voice of one open chat; silent until it is told that the user wants to hear it. */
export class SpokenReplies {
  speakingAllowed = false;

  /** Follows the user's choice. */
  setMute(isMute?: boolean) {
    this.speakingAllowed = !isMute;
    // What is held back would hold back all that comes after it, so it ends.
    if (isMute) stopSpeaking();
  }

  /** Reads out what an answer has to say beside its text. */
  speakHint(answer: unknown) {
    const {text, speech_hint} = answerParts(answer).record;
    const hint = textOf(speech_hint);
    if (this.speakingAllowed && text && hint) speakText(hint);
  }

  stop = stopSpeaking;
}
