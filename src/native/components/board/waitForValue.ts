import type {Timers} from '../Timers';

const AGAIN_MS = 200;
const MAX_TRIES = 50;

/** Waits until `find` returns something, such as the ref of a list. Gives up after ten seconds. */
export const waitForValue = <T>(
  find: () => T | null | undefined,
  timers: Pick<Timers, 'later'>,
  tries = MAX_TRIES,
): Promise<T | undefined> =>
  new Promise(resolve => {
    const found = find();
    if (found || tries === 0) resolve(found ?? undefined);
    else timers.later(AGAIN_MS, () => resolve(waitForValue(find, timers, tries - 1)));
  });
