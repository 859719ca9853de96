import {colors} from './colors';

/** The entries of a list that may have gaps, or be none at all: one bad entry must not cost the others. */
export const present = <T>(list?: readonly T[] | null) =>
  (Array.isArray(list) ? (list as readonly T[]) : []).filter((entry): entry is NonNullable<T> => !!entry);

type Identified = {id?: string | null};

/** The records whose id is listed (`listed` true) or is not (`listed` false). */
export const intersectionOfArray = <T extends Identified>(
  records: readonly T[],
  ids: readonly string[],
  listed = false,
) => records.filter(record => ids.some(id => id === record.id) === listed);

/** The records that differ from at least one listed id (`differs` true) or from none (`differs` false). */
export const notIn = <T extends Identified>(records: readonly T[], ids: readonly string[], differs = false) =>
  records.filter(record => ids.some(id => id !== record.id) === differs);

export const msgBoards = <T extends Identified>(records: readonly T[], ids: readonly string[]) =>
  intersectionOfArray(records, ids, true);

export const discussionBoards = <T extends Identified>(records: readonly T[], ids: readonly string[]) =>
  notIn(records, ids, true);

/** What is still found, each where it is shown already, and below it what is new: no list moves under a finger. */
export function inTheirPlaces<T>(shown: readonly T[], found: readonly T[]): T[] {
  const known = new Set(found);
  return [...new Set([...shown.filter(entry => known.has(entry)), ...found])];
}

/** What the sheets that ask before deleting offer. */
export const delteOptionsArray = [
  {name: 'Delete', key: 1, color: colors.zolvaAlertNegative},
  {name: 'Cancel', key: 2, color: colors.zolvaAlertPositive},
];
