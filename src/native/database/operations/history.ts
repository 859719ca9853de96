import {Q, type Database, type Model} from '@nozbe/watermelondb';
import {liveLink} from '@/lib/liveLink';
import {BEGINNING, readStretches, withStretch, type Stretch} from '@/lib/stretches';
import type {Boards, Messages, Posts} from '../models';
import {ResourceState, tableNames} from '../tableNames';
import {isHeardSince, noteGone} from './freshness';
import {UNSENT, awaitsSending, prepareDestroy, prepareUpdate} from './writing';

/**
 * What is stored of a chat, room or thread of comments are pieces: a newest page, what a sync or an event has
 * brought, what surrounds a search hit. Here is kept where nothing is missing between them.
 */

/** The messages, posts or comments that one list shows. */
export interface ItemList {
  table: string;
  /** The column of the time by which the list is sorted. */
  time: string;
  /** The column of the server's id. */
  serverId: 'messageId' | 'postId';
  /** The values that columns of its items have. */
  where: Record<string, readonly string[]>;
  /** The record that knows of which times everything is stored. */
  owner: {table: string; column: string; value: string};
}
type Item = Messages | Posts;

export const messagesOf = (boardId: string): ItemList => ({
  table: tableNames.Messages,
  time: 'sentOn',
  serverId: 'messageId',
  where: {board_id: [boardId]},
  owner: {table: tableNames.Boards, column: 'id', value: boardId},
});
export const postsOf = (boardId: string): ItemList => ({
  table: tableNames.Posts,
  time: 'deliveredOn',
  serverId: 'postId',
  where: {board_id: [boardId], postType: ['default', 'timeline', 'email', 'forwarded']},
  owner: {table: tableNames.Boards, column: 'id', value: boardId},
});
export const commentsOf = (postId: string): ItemList => ({
  table: tableNames.Posts,
  time: 'createdOn',
  serverId: 'postId',
  where: {parentId: [postId], postType: ['comment']},
  owner: {table: tableNames.Posts, column: 'postId', value: postId},
});

export const conditionsOf = ({where}: ItemList): Q.Clause[] =>
  Object.entries(where).map(([column, values]) =>
    values.length === 1 ? Q.where(column, values[0]) : Q.where(column, Q.oneOf([...values])),
  );

/** Also of an item that never got a time. */
export const timeIn = (list: ItemList, item: Model) =>
  Number((item._raw as unknown as Record<string, unknown>)[list.time] ?? 0);

export const serverIdOf = (item: Model) =>
  item.table === tableNames.Messages ? (item as Messages).messageId : (item as Posts).postId;

/** The item that tells who made the board is made on this phone, and bears the board's id. */
export const isBeginning = (item: Model) => !!serverIdOf(item) && serverIdOf(item) === (item as Item).boardId;

/** Whether the server's own copy is stored: only those have a place among the others. */
export function isFromServer(item: Model) {
  const {messageState, deliveredOn} = item as Item;
  return messageState === ResourceState.SENT && !!deliveredOn && !!serverIdOf(item) && !isBeginning(item);
}

/** Of items that the server has never had: they have no place among the others yet. */
export const neverSent = () => [Q.where('messageState', Q.oneOf(UNSENT)), Q.where('sortTime', 0)];
export const isNeverSent = (item: Model) => awaitsSending(item as Item) && !Number((item as Item).sortTime);

async function prepareStretch(database: Database, {owner}: ItemList, stretch: Stretch): Promise<Model[]> {
  const [record] = await database
    .get<Boards | Posts>(owner.table)
    .query(Q.where(owner.column, owner.value))
    .fetch();
  if (!record) return [];
  const stretches = JSON.stringify(withStretch(readStretches(record.stretches), stretch));
  return stretches === record.stretches ? [] : [prepareUpdate<Model>(record, {stretches})];
}

/** Where in its list a page lies. */
export interface PagePlace {
  /** It begins with the newest item that there is. */
  isNewest?: boolean;
  /** The time of a stored item that it begins or ends at. */
  joins?: number;
  /** Whether the server has older ones; a page that doesn't know leaves it out. */
  hasOlder?: boolean;
}

/**
 * A page is the server's truth for its stretch: what is stored there as sent, isn't in it and hasn't been heard of
 * since it was asked for is gone. `items` are the page's own, by their server ids and times.
 */
export async function preparePage(
  database: Database,
  list: ItemList,
  items: readonly {id: string; time: number}[],
  {isNewest = false, joins, hasOlder}: PagePlace,
  askedAt: number,
): Promise<{stretch: Model[]; gone: Item[]}> {
  const times = [...items.map(({time}) => time), ...(joins === undefined ? [] : [joins])].filter(Boolean);
  const isWhole = hasOlder === false;
  if (!times.length && !(isNewest && isWhole)) return {stretch: [], gone: []};
  const since = isWhole ? BEGINNING : Math.min(...times);
  const until = Math.max(BEGINNING, ...times);

  const ids = new Set(items.map(({id}) => id));
  const stored = (
    await database
      .get<Item>(list.table)
      .query(
        ...conditionsOf(list),
        Q.where(list.time, Q.gte(since)),
        ...(isNewest ? [] : [Q.where(list.time, Q.lte(until))]),
      )
      .fetch()
  ).filter(isFromServer);
  // At the very ends the page may have left out one of the same moment.
  const isWithin = (item: Item) => {
    const time = timeIn(list, item);
    return (time > since || isWhole) && (time < until || isNewest);
  };
  const isGone = (item: Item) => !ids.has(serverIdOf(item)) && isWithin(item) && !isHeardSince(item, askedAt);
  const gone = stored.filter(isGone);

  // What the live link has brought since the page was made joins it.
  const isLive = isNewest && liveLink.stoodAt(askedAt);
  const latest = isLive ? stored.filter(item => !gone.includes(item)).map(item => timeIn(list, item)) : [];
  const known = Math.max(until, ...latest);
  if (isLive) liveLink.follow(list.owner.value, known);
  return {
    stretch: await prepareStretch(database, list, [since, known]),
    gone,
  };
}

/** Destroys items for good: an answer under way does not bring them back. */
export function prepareForget(items: Item[]): Model[] {
  for (const item of items) noteGone(item.database, serverIdOf(item));
  return items.map(item => prepareDestroy<Model>(item));
}

/**
 * A sync brings the last message of every chat that has changed: nothing can be missing after it. Has to be known
 * before that message is deleted.
 */
export async function followChat(database: Database, boardId: string): Promise<void> {
  if (!liveLink.isCaughtUp || liveLink.knownTo(boardId) !== undefined) return;
  const list = messagesOf(boardId);
  const newest = await database
    .get<Item>(list.table)
    .query(
      ...conditionsOf(list),
      Q.where('messageState', ResourceState.SENT),
      Q.where('deliveredOn', Q.gt(0)),
      Q.sortBy(list.time, Q.desc),
      Q.take(1),
    )
    .fetch();
  for (const item of newest) liveLink.follow(boardId, timeIn(list, item));
}

/** Items that have come by themselves: they join what was known before if nothing can have been missed. */
export async function prepareHeard(
  database: Database,
  list: ItemList,
  times: readonly number[],
): Promise<Model[]> {
  if (!liveLink.isOpen) return [];
  if (list.table === tableNames.Messages) await followChat(database, list.owner.value);
  const known = liveLink.knownTo(list.owner.value);
  const newer = times.filter(time => time > (known ?? 0));
  if (!newer.length) return [];
  const last = Math.max(...newer);
  liveLink.follow(list.owner.value, last);
  return prepareStretch(database, list, [known ?? Math.min(...newer), last]);
}
