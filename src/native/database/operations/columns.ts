import type {ServerColumns} from '../models/table';

/** Values of a record, by column. */
export type Values = Record<string, unknown>;

const kept = (value: unknown) => value;
const asJson = (value: unknown) => (value === undefined || value === null ? null : JSON.stringify(value));
export const asTime = (value: unknown) =>
  typeof value === 'number' ? value || null : value ? +new Date(value as string) : null;

export const omitColumns = (values: Values, columns: string[]): Values =>
  Object.fromEntries(Object.entries(values).filter(([column]) => !columns.includes(column)));

export const pickColumns = (values: Values, columns: string[]): Values =>
  Object.fromEntries(columns.map(column => [column, values[column]]));

/** Whether `columnValues` copies this value. */
export type Copies = (value: unknown, key: string) => unknown;

/** Converts an object from a server into column values. `copies` selects the keys to convert. */
export function columnValues(
  {plain, json = [], times = []}: ServerColumns,
  source: Values,
  copies: Copies = () => true,
): Values {
  const values: Values = {};
  const copy = (keys: string[], store: (value: unknown) => unknown) => {
    for (const key of keys) if (copies(source[key], key)) values[key] = store(source[key]);
  };
  copy(plain, kept);
  copy(json, asJson);
  copy(times, asTime);
  return values;
}

/** For `columnValues`: leaves out empty values, so that the stored ones stay. */
export const notEmpty = (value: unknown) => !!value;
/** For `columnValues`: leaves out null and undefined. */
export const isGiven = (value: unknown) => value !== undefined && value !== null;
