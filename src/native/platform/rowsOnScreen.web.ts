/*
 * In a browser a list hears when a row gets another size, but not when rows that come in below move it: from then on it
 * is wrong about their places.
 */

/** Whether all of a row can be seen; of one that is taller than its list, the beginning. */
export function isOnScreen(row: unknown, list: unknown): boolean | undefined {
  if (!(row instanceof Element && list instanceof Element)) return undefined;
  const [inner, outer] = [row.getBoundingClientRect(), list.getBoundingClientRect()];
  const isBegun = inner.top >= outer.top - 1 && inner.top < outer.bottom;
  return isBegun && (inner.bottom <= outer.bottom + 1 || inner.height > outer.height);
}

/** As the `scrollToIndex` of an upside-down list does it: 1 is its upper edge. */
export function bringOnScreen(row: unknown, list: unknown, viewPosition: number): boolean {
  if (!(row instanceof Element && list instanceof Element)) return false;
  const [inner, outer] = [row.getBoundingClientRect(), list.getBoundingClientRect()];
  const space = Math.max(outer.height - inner.height, 0);
  list.scrollTop += outer.top + space * (1 - viewPosition) - inner.top;
  return true;
}
