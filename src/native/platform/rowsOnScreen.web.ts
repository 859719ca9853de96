// In a browser, a list notices when a row changes its size, but not when new rows below move the row. After
// that, the list has wrong positions for its rows. So these functions ask the browser for them.

/** Whether a row is completely visible. If it is taller than the list, its top has to be visible. */
export function isOnScreen(row: unknown, list: unknown): boolean | undefined {
  if (!(row instanceof Element && list instanceof Element)) return undefined;
  const [inner, outer] = [row.getBoundingClientRect(), list.getBoundingClientRect()];
  const isBegun = inner.top >= outer.top - 1 && inner.top < outer.bottom;
  return isBegun && (inner.bottom <= outer.bottom + 1 || inner.height > outer.height);
}

/** Scrolls to a row. A `viewPosition` of 1 is the upper edge, as in `scrollToIndex` of an inverted list. */
export function bringOnScreen(row: unknown, list: unknown, viewPosition: number): boolean {
  if (!(row instanceof Element && list instanceof Element)) return false;
  const [inner, outer] = [row.getBoundingClientRect(), list.getBoundingClientRect()];
  const space = Math.max(outer.height - inner.height, 0);
  list.scrollTop += outer.top + space * (1 - viewPosition) - inner.top;
  return true;
}
