import {ToastAndroid} from 'react-native';
import {isAndroid} from './flags';

export interface ToastMessage {
  text: string;
  durationMs: number;
}

/** Android's numbers for the durations and positions of toasts. */
export const toastDuration = {short: 0, long: 1} as const;
export const toastGravity = {top: 49, bottom: 81, center: 17} as const;

const MS = {[toastDuration.short]: 2000, [toastDuration.long]: 3500};

/** Shows a message after the earlier ones. Without a message, hides the current one. */
type Draw = (message?: ToastMessage) => void;
let drawer: Draw | undefined;

/** Registers the function that shows toasts. Android doesn't need it, because it has toasts itself. */
export function onToast(draw: Draw): () => void {
  drawer = draw;
  return () => {
    if (drawer === draw) drawer = undefined;
  };
}

const lengthMs = (duration: number) => MS[duration as keyof typeof MS] ?? MS[toastDuration.short];

/** Text of a toast -> the time until which it is visible. */
const readable = new Map<string, number>();

/**
 * Returns false if the same text is visible or waiting. If several requests fail at once, they often have the
 * same message.
 */
function shouldShow(text: string, duration: number): boolean {
  const now = performance.now();
  for (const [known, end] of readable) if (end <= now) readable.delete(known);
  if (readable.has(text)) return false;
  readable.set(text, Math.max(now, ...readable.values()) + lengthMs(duration));
  return true;
}

export const platformToast = {
  /** Hides a toast whose message is outdated. Android's own toasts can't be hidden. */
  hide() {
    if (!drawer) return;
    readable.clear();
    drawer();
  },
  show(text: string, duration: number = toastDuration.short) {
    if (!shouldShow(text, duration)) return;
    if (isAndroid) ToastAndroid.show(text, duration);
    else drawer?.({text, durationMs: lengthMs(duration)});
  },
  showWithGravity(text: string, duration: number, gravity: number) {
    if (!shouldShow(text, duration)) return;
    if (isAndroid) ToastAndroid.showWithGravity(text, duration, gravity);
    else drawer?.({text, durationMs: lengthMs(duration)}); // always at the bottom, `gravity` is ignored
  },
};
