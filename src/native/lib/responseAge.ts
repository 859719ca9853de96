/**
 * A counter used instead of timestamps. Each value is unique, and changing the phone's clock has no effect.
 */
let moments = 0;
export const moment = () => ++moments;

const requestedAt = new WeakMap<object, number>();

/**
 * Stores when a response was requested. Stores it for each record in the response, too, because sagas pass on
 * single records.
 */
export function noteAge(answer: unknown, askedAt: number) {
  const note = (part: unknown) => {
    if (part && typeof part === 'object') requestedAt.set(part, askedAt);
  };
  if (!answer || typeof answer !== 'object') return;
  note(answer);
  for (const list of [answer, ...Object.values(answer)]) if (Array.isArray(list)) list.forEach(note);
}

/** Whether this record came in a response, and not in an event. */
export const wasAskedFor = (received: object) => requestedAt.has(received);
/** Returns when this record was requested. A record from an event has no request and counts as current. */
export const ageOf = (received: object): number => requestedAt.get(received) ?? moment();

const newest = new Map<string, number>();
/**
 * Returns false if a response with the same subject was requested later and has already arrived. Ignore the older
 * response then, because it could overwrite newer data.
 */
export function isNewest(subject: string, answer: object): boolean {
  const age = ageOf(answer);
  if (age < (newest.get(subject) ?? 0)) return false;
  newest.set(subject, age);
  return true;
}
