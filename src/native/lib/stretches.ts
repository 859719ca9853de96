/** A time range of a list in which the phone has all items that the server has. */
export type Stretch = readonly [since: number, until: number];

/** The start of every list. Nothing is missing before a range that starts here. */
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

/** Adds a range. Merges it with the ranges that it touches. */
export function withStretch(stretches: readonly Stretch[], added: Stretch): readonly Stretch[] {
  const touches = ([since, until]: Stretch) => since <= added[1] && until >= added[0];
  const all = [added, ...stretches.filter(touches)];
  const joined = [
    Math.min(...all.map(([since]) => since)),
    Math.max(...all.map(([, until]) => until)),
  ] as const;
  return [...stretches.filter(stretch => !touches(stretch)), joined].sort(([one], [other]) => one - other);
}

/** Removes everything before this time. */
export const cutBefore = (stretches: readonly Stretch[], time: number): readonly Stretch[] =>
  stretches.flatMap(([since, until]) => (until < time ? [] : [[Math.max(since, time), until] as const]));

export const stretchAt = (stretches: readonly Stretch[], time: number) =>
  stretches.find(([since, until]) => since <= time && time <= until);

/** Whether no item is missing between the two times. */
export function areJoined(stretches: readonly Stretch[], older: number, newer: number) {
  const stretch = stretchAt(stretches, newer);
  return !!stretch && stretch[0] <= older;
}
