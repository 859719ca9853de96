import type {Page} from 'playwright-core';

/**
 * Takes the place of the browser's speech recognition, which needs a microphone and a service, and of its voice.
 * A text, because the page knows nothing of the helpers that a compiled function calls.
 */
const SUBSTITUTE = `
  window.spoken = [];
  window.speechSynthesis.speak = ({text}) => window.spoken.push(text);
  window.webkitSpeechRecognition = class extends EventTarget {
    start() {
      window.listening = this;
      this.dispatchEvent(new Event('start'));
    }
    stop() {
      if (window.listening !== this) return;
      window.listening = undefined;
      this.dispatchEvent(new Event('end'));
    }
    abort() {
      this.stop();
    }
  };
`;

export const substituteSpeech = (page: Page) => page.evaluate(SUBSTITUTE);

/** Speaks into the microphone, once the app listens. */
export async function say(page: Page, transcript: string, isFinal = false) {
  await page.waitForFunction('window.listening');
  await page.evaluate(
    ([text, final]) => {
      const heard = Object.assign([{transcript: text, confidence: 1}], {isFinal: final});
      const {listening} = globalThis as unknown as {listening: EventTarget};
      listening.dispatchEvent(Object.assign(new Event('result'), {resultIndex: 0, results: [heard]}));
    },
    [transcript, isFinal] as const,
  );
}

/** The user says no more. */
export const fallSilent = (page: Page) => page.evaluate('window.listening.stop()');

/** Whatever the app has read out so far. */
export const spokenTexts = (page: Page) => page.evaluate<string[]>('window.spoken');
