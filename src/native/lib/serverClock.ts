/** Answers take their time, and tell whole seconds. */
const TOLERANCE_MS = 60_000;

let aheadMs = 0;

/** Learns from the date of an answer how far the phone's clock is off. */
export function noteServerDate(date: unknown) {
  const difference = Date.parse(String(date)) - Date.now();
  if (!Number.isNaN(difference)) aheadMs = Math.abs(difference) > TOLERANCE_MS ? difference : 0;
}

/** Now, for times that the server and other devices go by. */
export const serverNow = () => Date.now() + aheadMs;
