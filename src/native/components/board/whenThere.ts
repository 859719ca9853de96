import type {Timers} from '../Timers';

const AGAIN_MS = 200;
const TRIES = 50;

/** Something that a screen draws once it has read what it needs; nothing when it never does. */
export const whenThere = <T>(
  find: () => T | null | undefined,
  timers: Pick<Timers, 'later'>,
  tries = TRIES,
): Promise<T | undefined> =>
  new Promise(resolve => {
    const found = find();
    if (found || tries === 0) resolve(found ?? undefined);
    else timers.later(AGAIN_MS, () => resolve(whenThere(find, timers, tries - 1)));
  });
