import {textOf} from '@/lib/fromOthers';
import {keyValue} from '@/platform/keyValue';
import {speakText, stopSpeaking} from '@/platform/speechOutput';
import {answerParts} from '../messageParts';

/** Storage key for whether the assistant is muted: "true" or "false". Without a value it is muted. */
export const TTS_STATUS = 'TTS_STATUS';

export const getAsyncStorageValue = (key: string): Promise<string | undefined> =>
  keyValue.get(key).then(
    value => value ?? undefined,
    () => undefined,
  );

export function setAsyncStorageValue(key: string, value: unknown) {
  keyValue.set(key, String(value)).catch(() => undefined);
}

/** Reads out answers of the assistant. It is silent at first, and `setMute(false)` allows it to speak. */
export class SpokenReplies {
  speakingAllowed = false;

  setMute(isMute?: boolean) {
    this.speakingAllowed = !isMute;
    if (isMute) stopSpeaking();
  }

  /** Reads out the spoken version of an answer, if the answer has a text, too. */
  speakHint(answer: unknown) {
    const {text, speech_hint} = answerParts(answer).record;
    const hint = textOf(speech_hint);
    if (this.speakingAllowed && text && hint) speakText(hint);
  }

  stop = stopSpeaking;
}
