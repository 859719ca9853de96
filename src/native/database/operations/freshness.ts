import type {Collection, Database, Model} from '@nozbe/watermelondb';
import {Subject} from 'rxjs';
import {moment} from '@/lib/answerAge';

/**
 * When the columns of stored records got what they hold. An answer that was asked for before that leaves them
 * alone, whenever it arrives. Answers under way end with the app, so none of this is stored.
 */
const changes = new WeakMap<Model, Map<string, number>>();

/** Beside its columns: what else belongs to a record. */
export const PARTS = 'components';
export const MEMBERS = 'members';
/** What the user wrote last. */
const WRITING = 'its writing';

export function noteChange(record: Model, columns: string[], at = moment()) {
  const times = changes.get(record) ?? new Map<string, number>();
  changes.set(record, times);
  for (const column of columns) times.set(column, Math.max(at, times.get(column) ?? 0));
}

/** The last thing said of a row as a whole, and of which columns; without these, of all. */
interface Statement {
  at: number;
  columns?: string[];
}
/** By the rows' ids: most rows that an answer brings never become records. */
const statements = new WeakMap<Collection<Model>, Map<string, Statement>>();

/** Remembers how new a row is, also one just stored and one that held the same already. */
export function noteStatement(collection: Collection<Model>, id: string, at: number, columns?: string[]) {
  const known = statements.get(collection) ?? new Map<string, Statement>();
  statements.set(collection, known);
  if ((known.get(id)?.at ?? 0) <= at) known.set(id, {at, columns});
}

const statementSince = ({collection, id}: Model, askedAt: number) => {
  const statement = statements.get(collection)?.get(id);
  return statement && statement.at > askedAt ? statement : undefined;
};

function isSaidAnew(record: Model, column: string, askedAt: number) {
  const statement = statementSince(record, askedAt);
  return !!statement && (!statement.columns || statement.columns.includes(column));
}

/** When a column got what it holds, as far as this run of the app knows. */
export const changedAt = (record: Model, column: string) => changes.get(record)?.get(column) ?? 0;
const isChanged = (record: Model, column: string, askedAt: number) => changedAt(record, column) > askedAt;

/** Columns that hold what the server has yet to hear. */
const held = new WeakMap<Model, Set<string>>();

/** Until it is released, a column keeps what the user has set, whatever an answer or event says. */
export const hold = (record: Model, column: string) =>
  void held.set(record, new Set(held.get(record)).add(column));
export const release = (record: Model, column: string) => void held.get(record)?.delete(column);

export const isNewer = (record: Model, column: string, askedAt: number) =>
  !!held.get(record)?.has(column) ||
  isChanged(record, column, askedAt) ||
  isSaidAnew(record, column, askedAt);

/** Whether anything has been heard of the record since. */
export const isHeardSince = (record: Model, askedAt: number) =>
  !!statementSince(record, askedAt) || Math.max(0, ...(changes.get(record)?.values() ?? [])) > askedAt;

/** The user has written this anew: what is being sent of it is out of date. */
export const noteWriting = (record: Model) => noteChange(record, [PARTS, WRITING]);
export const isRewritten = (record: Model, takenAt = Infinity) => isChanged(record, WRITING, takenAt);

/** The values of an answer, without those that have changed here since it was asked for. */
export function stillNew(record: Model, values: Record<string, unknown>, askedAt: number) {
  if (!changes.has(record) && !held.has(record) && !statementSince(record, askedAt)) return values;
  return Object.fromEntries(Object.entries(values).filter(([column]) => !isNewer(record, column, askedAt)));
}

/** A message or post that moved its board up in the lists. */
interface Arrival {
  at: number;
  deliveredOn: number;
  isUnread: boolean;
}
const arrivals = new WeakMap<Model, Arrival[]>();

export function noteArrival(board: Model, deliveredOn: number, isUnread: boolean) {
  const earlier = arrivals.get(board) ?? [];
  arrivals.set(board, [...earlier.slice(-99), {at: moment(), deliveredOn, isUnread}]);
}

/** Whether something has moved the board to this time without being counted, as what a push message stores. */
export const isUncounted = (board: Model, deliveredOn: number) =>
  !!arrivals.get(board)?.some(arrival => arrival.deliveredOn === deliveredOn && !arrival.isUnread);

const missed = new WeakMap<Model, number>();
/** An answer has counted something as unread that no event had told of: it came in an absence. */
export const noteMissed = (board: Model) => void missed.set(board, moment());
/** When that was last so. */
export const missedAt = (board: Model) => missed.get(board) ?? 0;

/** What an answer says of a board's place and unread count, with what has arrived since it was made. */
export function withArrivals(
  board: Model,
  values: Record<string, unknown>,
  askedAt: number,
): Record<string, unknown> {
  const {sortTime, unreadCount} = values;
  const since = (arrivals.get(board) ?? []).filter(
    ({at, deliveredOn}) => at > askedAt && deliveredOn > Number(sortTime ?? 0),
  );
  if (!since.length) return values;
  return {
    ...values,
    sortTime: Math.max(...since.map(({deliveredOn}) => deliveredOn)),
    ...('unreadCount' in values && {
      unreadCount: Number(unreadCount) + since.filter(({isUnread}) => isUnread).length,
    }),
  };
}

/** What became of records, by ids under which they may still be to come. */
interface Fates {
  /** Messages, posts and boards that were deleted. */
  gone: Map<string, number>;
  /** Boards whose history was cleared. */
  cleared: Map<string, number>;
  recalled: Map<string, {deepRecalled?: boolean}>;
  /** What has been counted as unread in a board: all up to a time, by an answer, and single items since. */
  counted: Map<string, {upTo: number; items: Set<string>}>;
}
const fates = new WeakMap<Database, Fates>();

function fatesIn(database: Database): Fates {
  const known = fates.get(database) ?? {
    gone: new Map(),
    cleared: new Map(),
    recalled: new Map(),
    counted: new Map(),
  };
  fates.set(database, known);
  return known;
}

/** The id is the server's. */
export const noteGone = (database: Database, id: string, at = moment()) =>
  void fatesIn(database).gone.set(id, at);
export const isGone = (database: Database, id: string | undefined, askedAt: number) =>
  !!id && (fates.get(database)?.gone.get(id) ?? 0) > askedAt;

/** The id is that of the board's record. */
export const noteCleared = (database: Database, boardId: string, at = moment()) =>
  void fatesIn(database).cleared.set(boardId, at);
export const isCleared = (database: Database, boardId: string, askedAt: number) =>
  (fates.get(database)?.cleared.get(boardId) ?? 0) > askedAt;

/** The server's ids of messages as they are recalled, also of those that aren't stored. */
export const recalls = new Subject<string>();

/** The id is the server's. */
export function noteRecall(database: Database, messageId: string, recall: {deepRecalled?: boolean}) {
  fatesIn(database).recalled.set(messageId, recall);
  recalls.next(messageId);
}
export const recallOf = (database: Database, messageId?: string) =>
  messageId ? fates.get(database)?.recalled.get(messageId) : undefined;

function countedIn(database: Database, boardId: string) {
  const {counted} = fatesIn(database);
  const known = counted.get(boardId) ?? {upTo: 0, items: new Set()};
  counted.set(boardId, known);
  return known;
}

/** An answer's unread count holds everything up to the board's time in it. The id is that of the board's record. */
export function noteCounted(database: Database, boardId: string, upTo: number) {
  const known = countedIn(database, boardId);
  known.upTo = Math.max(known.upTo, upTo);
}

/**
 * Whether an unread item is still to be counted, which it then is. It can be told of several times, and a push message or
 * a sync may have stored it before.
 */
export function countOnce({database, id}: Model, itemId: string, deliveredOn: number): boolean {
  const {upTo, items} = countedIn(database, id);
  if (deliveredOn <= upTo || items.has(itemId)) return false;
  items.add(itemId);
  return true;
}
