import type {Page} from 'playwright-core';

/**
 * Replaces the browser's speech recognition, which needs a microphone and an online service. Also replaces
 * its speech output: the spoken texts are collected in `window.spoken`.
 * This code is a string, because a compiled function would call helpers that don't exist in the page.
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

/** Waits until the app listens, then gives it this text as if the user had said it. */
export async function say(page: Page, transcript: string, isFinal = false) {
  await page.waitForFunction('window.listening');
  await page.evaluate(
    ([text, final]) => {
      const result = Object.assign([{transcript: text, confidence: 1}], {isFinal: final});
      const {listening} = globalThis as unknown as {listening: EventTarget};
      listening.dispatchEvent(Object.assign(new Event('result'), {resultIndex: 0, results: [result]}));
    },
    [transcript, isFinal] as const,
  );
}

/** Ends the speech recognition, as when the user stops speaking. */
export const fallSilent = (page: Page) => page.evaluate('window.listening.stop()');

/** Returns all texts that the app has read aloud so far. */
export const spokenTexts = (page: Page) => page.evaluate<string[]>('window.spoken');
