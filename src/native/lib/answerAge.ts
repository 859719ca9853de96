/** Counts instead of telling the time: no two things happen at once, and nobody sets it back. */
let moments = 0;
export const moment = () => ++moments;

const asked = new WeakMap<object, number>();

/** Remembers when an answer was asked for: with the answer and each record in it, since tasks take it apart. */
export function noteAge(answer: unknown, askedAt: number) {
  const note = (part: unknown) => {
    if (part && typeof part === 'object') asked.set(part, askedAt);
  };
  if (!answer || typeof answer !== 'object') return;
  note(answer);
  for (const list of [answer, ...Object.values(answer)]) if (Array.isArray(list)) list.forEach(note);
}

/** Whether an answer has brought this, and not an event. */
export const wasAskedFor = (received: object) => asked.has(received);
/** When this was asked for; what no answer brought, such as an event, is as new as can be. */
export const ageOf = (received: object): number => asked.get(received) ?? moment();
