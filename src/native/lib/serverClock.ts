/**
 * Smaller differences between the phone's and the server's clock are ignored, because responses take time and
 * contain only whole seconds.
 */
const TOLERANCE_MS = 60_000;

let aheadMs = 0;

/** Calculates how wrong the phone's clock is, from the `Date` header of a response. */
export function noteServerDate(date: unknown) {
  const difference = Date.parse(String(date)) - Date.now();
  if (!Number.isNaN(difference)) aheadMs = Math.abs(difference) > TOLERANCE_MS ? difference : 0;
}

/**
 * Returns the current time by the server's clock. Use it for times that are sent or compared with the
 * server's.
 */
export const serverNow = () => Date.now() + aheadMs;
