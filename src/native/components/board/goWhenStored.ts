import type {Timers} from '../Timers';

const AGAIN_MS = 1000;

/** Goes to an item that may still be on its way, in a list that may not be there yet. `go` answers whether it got there. */
export async function goWhenStored(
  go: () => Promise<boolean> | undefined,
  timers: Pick<Timers, 'later'>,
  tries = 10,
): Promise<void> {
  if (tries === 0 || (await go())) return;
  timers.later(AGAIN_MS, () => void goWhenStored(go, timers, tries - 1));
}
