// Other apps may have stored values of any type. These helpers read them without throwing an error.

export type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null;

/** Returns the objects in a list. Returns an empty list if the server has sent something else. */
export const records = <T extends object>(list: T[] | undefined): T[] =>
  Array.isArray(list) ? list.filter(isRecord) : [];

/** Returns '' for anything but a string or a number. */
export const textOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';

/** Returns copies of the objects in a list. If the name of an object can't be shown, it becomes ''. */
export const withNames = <T extends {name?: unknown}>(list: T[] | undefined) =>
  records(list).map(item => ({...item, name: textOf(item.name)}));

export const isBlank = (value: unknown) => value === undefined || value === null || value === '';

/** Returns the values of a cell, which can hold a single value or a list. */
export const listOf = (value: unknown): unknown[] =>
  Array.isArray(value) ? value : isBlank(value) ? [] : [value];

export const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);
