/**
 * The gate for what other people send. Whatever they put into a field, the app reads the kind of value that it
 * counts on, or nothing: a number for a title must not end the screen that shows it.
 */
export type Fields = Record<string, any>;

const isObject = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** An object as it came, or an empty one. */
export const fieldsOf = (value: unknown): Fields => (isObject(value) ? value : {});

/** The text without the signs that turn all behind them round: with one of them "gnp.exe" reads "exe.png". */
export const straight = (text: string) => text.replace(/[\u202D\u202E]/g, '');

/** A number counts as a text. */
export const textOf = (value: unknown): string | undefined =>
  typeof value === 'string' ? straight(value) : typeof value === 'number' ? String(value) : undefined;

/** A text that can name a stored row. SQL texts end at a NUL, and half a character comes back as another one. */
export function idOf(value: unknown): string | undefined {
  const text = textOf(value);
  return text && !/[\p{Cc}\p{Cs}]/u.test(text) ? text : undefined;
}

/** An object whose named fields are texts, where it has them; the others stay as they are. */
export function withTexts<T extends object>(value: unknown, names: readonly (keyof T & string)[]) {
  if (!isObject(value)) return undefined;
  const named = names.filter(name => name in value);
  return {...value, ...Object.fromEntries(named.map(name => [name, textOf(value[name])]))} as T;
}

/** The objects of a list. */
export const objectsOf = <T extends object>(value: unknown): T[] | undefined =>
  Array.isArray(value) ? value.filter(isObject as (one: unknown) => one is T) : undefined;

/** The same, with the named fields as texts. */
export const recordsOf = <T extends object>(value: unknown, names: readonly (keyof T & string)[]): T[] =>
  (objectsOf<T>(value) ?? []).map(one => withTexts<T>(one, names)!);

/** The milliseconds of a moment, which came as such or as the text of a date. */
export function momentOf(value: unknown): number | undefined {
  if (typeof value !== 'number' && typeof value !== 'string') return undefined;
  const moment = new Date(value).getTime();
  return Number.isNaN(moment) ? undefined : moment;
}
