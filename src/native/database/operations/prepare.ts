import type {Database, Model} from '@nozbe/watermelondb';
import {generateId} from '@/lib/ids';
import {NewRow} from '../adapter/NewRow';
import {StorageError} from '../adapter/StorageError';
import {logFailure} from '../logFailure';
import type {PersonOrId} from '../types';
import type {Values} from './columns';
import {noteChange, withoutOutdated} from './freshness';
import {personId} from './identity';

/** For each database, the values that records had before the running write changed them. */
const valuesBefore = new WeakMap<Database, Map<Model, Model['_raw']>>();

function rememberValues(record: Model) {
  const before = valuesBefore.get(record.database);
  if (!before?.has(record)) before?.set(record, {...record._raw});
}

function reset(record: Model, before: Model['_raw']) {
  record._raw = before;
  record._isEditing = false;
  record._preparedState = null;
}

/**
 * Runs a write. Afterwards, restores the records whose prepared changes weren't stored. Otherwise, their next
 * update would fail.
 */
export async function resettingUnstored(database: Database, write: () => Promise<void>): Promise<void> {
  const before = new Map<Model, Model['_raw']>();
  valuesBefore.set(database, before);
  try {
    await write();
  } finally {
    for (const [record, values] of before) {
      if (hasPreparedChange(record) || record._isEditing) reset(record, values);
    }
    valuesBefore.delete(database);
  }
}

export const hasPreparedChange = (record: Model) => !!record._preparedState;

/** Whether the running write deletes the record. */
export const isBeingDeleted = (record: Model) => record._preparedState === 'destroyPermanently';

const session = generateId(8).padEnd(8, '0');
let rowsMade = 0;
/**
 * Returns an id that is unique in every database. This must be fast, because a first sync needs 100,000 ids.
 */
const newRowId = () => session + (rowsMade++).toString(36);

/**
 * Prepares a new row for a batch, without a record object. The object is created when the row is first read.
 * Missing columns get the empty value of their type, and a missing id is generated.
 */
export const prepareRow = (database: Database, table: string, values: Values): Model =>
  new NewRow(database.get(table), (values.id as string) || newRowId(), values) as unknown as Model;

/** Prepares a new record, for callers that need the record object. */
export const prepareCreate = <T extends Model>(database: Database, table: string, values: Values): T =>
  (prepareRow(database, table, values) as unknown as NewRow).toRecord() as T;

/** New values by column, or a function that sets the fields of the record. */
type Change<T extends Model> = Values | ((record: T) => void);

const BOOKKEEPING = ['_status', '_changed', 'updated_at'];

/** Applies a change, and returns the columns whose values differ now. */
function applyChange<T extends Model>(record: T, change: Change<T>): string[] {
  const before: Values = {...record._raw};
  rememberValues(record);
  // Without this, WatermelonDB would refuse a second change in the same write. The values of the first change
  // stay.
  record._preparedState = null;
  record.prepareUpdate(() => {
    if (typeof change === 'function') change(record);
    else assign(record, change);
  });
  const after = record._raw as unknown as Values;
  return Object.keys(before).filter(
    column => after[column] !== before[column] && !BOOKKEEPING.includes(column),
  );
}

/** Prepares new values of a stored record. */
export function prepareUpdate<T extends Model>(record: T, change: Change<T>): T {
  const changed = applyChange(record, change);
  noteChange(record, typeof change === 'function' ? changed : Object.keys(change));
  return record;
}

/**
 * Like `prepareUpdate`, but returns undefined if nothing has changed. The server repeats much data in its
 * responses, so this avoids needless writes and re-renders.
 */
export function prepareIfChanged<T extends Model>(record: T, change: Change<T>, knownAt?: number) {
  if (isBeingDeleted(record)) return record;
  const wasPending = hasPreparedChange(record);
  const before = {...record._raw};
  const changed = applyChange(record, change);
  if (changed.length) noteChange(record, changed, knownAt);
  if (changed.length || wasPending) return record;
  reset(record, before);
  return undefined;
}

/**
 * Like `prepareIfChanged`, for the values of a response. Leaves out the columns that have changed here since
 * the response was requested.
 */
export const prepareReceived = <T extends Model>(record: T, values: Values, askedAt: number) =>
  prepareIfChanged(record, withoutOutdated(record, values, askedAt), askedAt);

export function prepareDestroy<T extends Model>(record: T): T {
  rememberValues(record);
  record._preparedState = null;
  return record.prepareDestroyPermanently();
}

/** Prepares a row that links a person to another record, whose id is stored in `column`. */
export const prepareLink = (
  database: Database,
  table: string,
  person: PersonOrId | null | undefined,
  column: string,
  id: string,
): Model | undefined =>
  person ? prepareRow(database, table, {contact_id: personId(person), [column]: id}) : undefined;

/** Sets columns of a record. Call it only while the record is being created or updated. */
export function assign(record: Model, values: Values) {
  for (const column of Object.keys(values)) record._setRaw(column, values[column] as string);
}

/**
 * Collects prepared changes. If invalid data causes an error, only the changes before it are returned, or
 * none with `allOrNothing`. Errors of the database itself are rethrown.
 */
export async function collect(
  work: (add: (changes?: Model | Model[]) => void) => Promise<void>,
  {allOrNothing = false} = {},
): Promise<Model[]> {
  const prepared: Model[] = [];
  try {
    await work(changes => {
      if (Array.isArray(changes)) for (const record of changes) prepared.push(record);
      else if (changes) prepared.push(changes);
    });
  } catch (failure) {
    if (failure instanceof StorageError) throw failure;
    logFailure('preparing local changes')(failure);
    if (allOrNothing) return [];
  }
  return prepared;
}
