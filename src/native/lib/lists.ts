/** The entries of a list that may have gaps, or be none at all: one bad entry must not cost the others. */
export const present = <T>(list?: readonly T[] | null) =>
  (Array.isArray(list) ? (list as readonly T[]) : []).filter((entry): entry is NonNullable<T> => !!entry);

/** The items of each key, in their order. */
export function groupBy<T>(items: T[], key: (item: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>();
  for (const item of items) {
    const group = groups.get(key(item));
    if (group) group.push(item);
    else groups.set(key(item), [item]);
  }
  return groups;
}

/** What is still found, each where it is shown already, and below it what is new: no list moves under a finger. */
export function inTheirPlaces<T>(
  shown: readonly T[],
  found: readonly T[],
  keyOf: (entry: T) => unknown = entry => entry,
): T[] {
  const byKey = new Map(found.map(entry => [keyOf(entry), entry]));
  return [...new Set([...shown.flatMap(entry => byKey.get(keyOf(entry)) ?? []), ...found])];
}
