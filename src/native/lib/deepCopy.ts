const isPlain = (value: object) => [Object.prototype, null].includes(Object.getPrototypeOf(value));

/** A copy of lists and records all the way down. Dates, stored records and the like stay the same object. */
export function deepCopy<T>(value: T): T {
  if (Array.isArray(value)) return value.map(deepCopy) as T;
  if (typeof value !== 'object' || value === null || !isPlain(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, deepCopy(inner)])) as T;
}
