/**
 * The new values of a row, with the old object in place of each one that says the same; when all do, the old row
 * itself. So what is drawn from plain values is drawn again only when they differ.
 */
export function keepSame<T extends object>(before: T | undefined, now: T): T {
  if (!before) return now;
  const kept = {...now};
  let isSame = true;
  for (const key of Object.keys(now) as (keyof T)[]) {
    if (JSON.stringify(before[key]) === JSON.stringify(now[key])) kept[key] = before[key];
    else isSame = false;
  }
  return isSame ? before : kept;
}
