const isPlain = (value: object) => [Object.prototype, null].includes(Object.getPrototypeOf(value));

/** Copies lists and plain objects recursively. Dates, database records and other instances aren't copied. */
export function deepCopy<T>(value: T): T {
  if (Array.isArray(value)) return value.map(deepCopy) as T;
  if (typeof value !== 'object' || value === null || !isPlain(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, deepCopy(inner)])) as T;
}
