/** A piece of a list, from one time to another, of which the phone has all that the server has. */
export type Stretch = readonly [since: number, until: number];

/** The list begins at this time: a stretch from here has nothing before it. */
export const BEGINNING = 0;

const isStretch = (value: unknown): value is Stretch =>
  Array.isArray(value) && value.length === 2 && value.every(Number.isFinite);

export function readStretches(text?: string | null): readonly Stretch[] {
  if (!text) return [];
  try {
    return (JSON.parse(text) as unknown[]).filter(isStretch);
  } catch {
    return [];
  }
}

/** The stretches with one more: those that touch it become one with it. */
export function withStretch(stretches: readonly Stretch[], added: Stretch): readonly Stretch[] {
  const touches = ([since, until]: Stretch) => since <= added[1] && until >= added[0];
  const all = [added, ...stretches.filter(touches)];
  const joined = [
    Math.min(...all.map(([since]) => since)),
    Math.max(...all.map(([, until]) => until)),
  ] as const;
  return [...stretches.filter(stretch => !touches(stretch)), joined].sort(([one], [other]) => one - other);
}

/** The stretches without what they tell of the times before this one. */
export const cutBefore = (stretches: readonly Stretch[], time: number): readonly Stretch[] =>
  stretches.flatMap(([since, until]) => (until < time ? [] : [[Math.max(since, time), until] as const]));

export const stretchAt = (stretches: readonly Stretch[], time: number) =>
  stretches.find(([since, until]) => since <= time && time <= until);

/** Whether nothing is missing between the two times. */
export function areJoined(stretches: readonly Stretch[], older: number, newer: number) {
  const stretch = stretchAt(stretches, newer);
  return !!stretch && stretch[0] <= older;
}
