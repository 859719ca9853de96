import {ToastAndroid} from 'react-native';
import {isAndroid} from './flags';

export interface ToastMessage {
  text: string;
  durationMs: number;
}

/** The durations and places that Android names by these numbers. */
export const toastDuration = {short: 0, long: 1} as const;
export const toastGravity = {top: 49, bottom: 81, center: 17} as const;

const MS = {[toastDuration.short]: 2000, [toastDuration.long]: 3500};

let drawer: ((message: ToastMessage) => void) | undefined;

/** Only Android has toasts of its own. Elsewhere the app draws them: whoever does registers here. */
export function onToast(draw: (message: ToastMessage) => void): () => void {
  drawer = draw;
  return () => {
    if (drawer === draw) drawer = undefined;
  };
}

function showDrawn(text: string, duration: number) {
  drawer?.({text, durationMs: MS[duration as keyof typeof MS] ?? MS[toastDuration.short]});
}

export const platformToast = {
  show(text: string, duration: number = toastDuration.short) {
    if (isAndroid) ToastAndroid.show(text, duration);
    else showDrawn(text, duration);
  },
  showWithGravity(text: string, duration: number, gravity: number) {
    if (isAndroid) ToastAndroid.showWithGravity(text, duration, gravity);
    else showDrawn(text, duration); // always centred near the bottom
  },
};
