import {Q, type Model} from '@nozbe/watermelondb';
import type {Boards} from '@/database';
import {
  conditionsOf,
  messagesOf,
  postsOf,
  serverIdOf,
  timeIn,
  type ItemList,
} from '@/database/operations/history';

const lastActivity = (board: Boards) => board.lastActivity.fetch().catch(() => undefined);
const noIds: ReadonlySet<string> = new Set();

/**
 * Returns the server's id of an item. If `except` contains this id, returns the id of another item with the
 * same time.
 */
async function idOf(list: ItemList, item: Model | undefined, except: ReadonlySet<string>) {
  const id = item && serverIdOf(item);
  if (!id || !except.has(id)) return id;
  const sameTime = Q.where(list.time, timeIn(list, item));
  const items = await item.collection.query(...conditionsOf(list), sameTime).fetch();
  return items.map(serverIdOf).find(other => other && !except.has(other));
}

/**
 * Returns the server's id of a chat's last message, if there is one. Several messages can have the same time,
 * for example if they were forwarded together. Then any of them can be the last one on the server. `except`
 * contains the ids that the caller has already tried.
 */
export async function lastMessageId(board: Boards, except = noIds): Promise<string | undefined> {
  const message = await (await lastActivity(board))?.message.fetch().catch(() => undefined);
  return idOf(messagesOf(board.id), message, except);
}

/** Does the same as `lastMessageId` for the posts of a room. */
export async function lastPostId(board: Boards, except = noIds): Promise<string | undefined> {
  const post = await (await lastActivity(board))?.post.fetch().catch(() => undefined);
  return idOf(postsOf(board.id), post, except);
}
