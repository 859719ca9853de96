/**
 * Returns the new row, but with the old objects wherever the values are equal. If all values are equal,
 * returns the old row. This prevents needless renders.
 */
export function reuseEqualValues<T extends object>(before: T | undefined, now: T): T {
  if (!before) return now;
  const kept = {...now};
  let isSame = true;
  for (const key of Object.keys(now) as (keyof T)[]) {
    if (JSON.stringify(before[key]) === JSON.stringify(now[key])) kept[key] = before[key];
    else isSame = false;
  }
  return isSame ? before : kept;
}
