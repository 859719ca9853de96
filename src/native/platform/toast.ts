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

/** Draws the next message; without one, takes away the one that shows. */
type Draw = (message?: ToastMessage) => void;
let drawer: Draw | undefined;

/** Only Android has toasts of its own. Elsewhere the app draws them: whoever does registers here. */
export function onToast(draw: Draw): () => void {
  drawer = draw;
  return () => {
    if (drawer === draw) drawer = undefined;
  };
}

const lengthMs = (duration: number) => MS[duration as keyof typeof MS] ?? MS[toastDuration.short];

/** Until when each text can be read. */
const readable = new Map<string, number>();

/** Many requests can fail at once: what can be read already isn't said again. */
function shouldShow(text: string, duration: number): boolean {
  const now = Date.now();
  for (const [known, end] of readable) if (end <= now) readable.delete(known);
  if (readable.has(text)) return false;
  readable.set(text, Math.max(now, ...readable.values()) + lengthMs(duration));
  return true;
}

export const platformToast = {
  /** What shows is no longer so. Android's own toasts end by themselves alone. */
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
    else drawer?.({text, durationMs: lengthMs(duration)}); // always centred near the bottom
  },
};
