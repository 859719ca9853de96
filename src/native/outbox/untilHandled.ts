import {beforeLeaving} from '@/lib/beforeLeaving';
import {isRefusal} from '@/store/api';

/** How long a slow server may still need for a request after the connection was cut. */
export const handlingTime = {ms: 5000};

/**
 * Call this when a request has failed. Returns the `cutAt` for `untilHandled`: 0 if the server has responded,
 * for example with the status 500, because then it isn't handling the request any more.
 */
export const timeOfCut = (failure: unknown) => (isRefusal(failure) ? 0 : Date.now());

/**
 * After a request got no response, its item may appear on the server a few seconds later. If an item is
 * missing there, wait for this promise, and then search again. Otherwise the item could be created twice. The
 * promise resolves early if the user leaves the app, so that the item can still be sent. Returns undefined if
 * the server has had enough time since `cutAt`, in epoch milliseconds.
 */
export function untilHandled(cutAt: number): Promise<void> | undefined {
  const passedMs = Math.max(0, Date.now() - cutAt); // negative if the phone's clock was set back
  const restMs = handlingTime.ms - passedMs;
  return restMs > 0 ? new Promise(resolve => void beforeLeaving(restMs, resolve)) : undefined;
}
