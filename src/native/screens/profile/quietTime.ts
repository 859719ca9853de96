import {serverNow} from '@/lib/serverClock';

/** Stored as the end of a quiet time that never ends. */
export const ALWAYS = -1;

const MINUTE_MS = 60_000;

export const dndOptions = [
  {name: '30 Mins', minutes: 30},
  {name: '1 Hour', minutes: 60},
  {name: '24 Hours', minutes: 24 * 60},
  {name: 'Always on', minutes: undefined},
] as const;
export type DndOption = (typeof dndOptions)[number];
export const alwaysOn = dndOptions[3];

/** When a quiet time that starts now ends, in epoch milliseconds. */
export const quietUntil = ({minutes}: DndOption) => (minutes ? serverNow() + minutes * MINUTE_MS : ALWAYS);

export const isDoNotDisturb = (dndTill = 0) => dndTill === ALWAYS || dndTill > serverNow();
