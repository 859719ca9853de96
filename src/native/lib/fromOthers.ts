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

export const LONGEST = 20_000;
const LONGEST_LINE = 500;
/** A word, link or emoji that a cut may have halved. Where no blank is near, the letters stand as they are. */
const LAST_PIECE = /(?<=\s)\S{1,400}$|[\uD800-\uDBFF]$/;

/**
 * As much of a text as anyone reads, or as has room in so many lines. The platform lays out the whole of what it gets: a
 * message or a name of a million characters would hold up the app. What copies or edits takes the text itself.
 */
export function shownPart(text: string, lines = 0): string {
  if (text.length <= LONGEST_LINE) return text;
  const [part] = /(?:.*\s?){1,1000}/.exec(text.slice(0, lines ? lines * LONGEST_LINE : LONGEST))!;
  return part.length < text.length ? `${part.replace(LAST_PIECE, '')}…` : text;
}

/** A text that can name a stored row. SQL texts end at a NUL, and half a character comes back as another one. */
export function idOf(value: unknown): string | undefined {
  if (typeof value === 'string' && /^[\w-]+$/.test(value)) return value; // as nearly all are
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

/** Days have years of four digits: one date beyond them would take the whole calendar with it. */
const [EARLIEST, LATEST] = [Date.UTC(1000, 0), Date.UTC(9999, 0)];

/** The milliseconds of a moment, which came as such, as a date or as its text. */
export function momentOf(value: unknown): number | undefined {
  if (typeof value !== 'number' && typeof value !== 'string' && !(value instanceof Date)) return undefined;
  const moment = new Date(value).getTime();
  return moment > EARLIEST && moment < LATEST ? moment : undefined;
}
