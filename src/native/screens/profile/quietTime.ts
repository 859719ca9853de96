import {serverNow} from '@/lib/serverClock';

/** The end of a quiet time that has none. */
export const ALWAYS = -1;

const MINUTE_MS = 60_000;

/** For how long a person can ask not to be disturbed. */
export const dndOptions = [
  {name: '30 Mins', minutes: 30},
  {name: '1 Hour', minutes: 60},
  {name: '24 Hours', minutes: 24 * 60},
  {name: 'Always on', minutes: undefined},
] as const;
export type DndOption = (typeof dndOptions)[number];
export const alwaysOn = dndOptions[3];

/** The time, in epoch milliseconds, at which a quiet time chosen now ends. */
export const endOf = ({minutes}: DndOption) => (minutes ? serverNow() + minutes * MINUTE_MS : ALWAYS);

export const isDoNotDisturb = (dndTill = 0) => dndTill === ALWAYS || dndTill > serverNow();
