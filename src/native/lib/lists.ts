/**
 * Returns the list without empty entries. Returns an empty list if the value, which can come from a server,
 * isn't a list.
 */
export const present = <T>(list?: readonly T[] | null) =>
  (Array.isArray(list) ? (list as readonly T[]) : []).filter((entry): entry is NonNullable<T> => !!entry);

/** Groups items by their keys. The items of a group keep their order. */
export function groupBy<T>(items: T[], key: (item: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>();
  for (const item of items) {
    const group = groups.get(key(item));
    if (group) group.push(item);
    else groups.set(key(item), [item]);
  }
  return groups;
}

/**
 * Returns the entries of `found`. Entries that are shown already keep their order, and new ones follow below.
 * So no row moves away while the user is about to tap it.
 */
export function inTheirPlaces<T>(
  shown: readonly T[],
  found: readonly T[],
  keyOf: (entry: T) => unknown = entry => entry,
): T[] {
  const byKey = new Map(found.map(entry => [keyOf(entry), entry]));
  return [...new Set([...shown.flatMap(entry => byKey.get(keyOf(entry)) ?? []), ...found])];
}
