import {getUserId} from '@/lib/currentUser';
import {idOf as readId} from '@/lib/fromOthers';
import type {BoardObject, MessageObject, PersonOrId, PostObject, UserObject} from '../types';

/** Returns a person as an object. Some responses contain only the person's id. */
export function asPerson(person: PersonOrId): UserObject {
  const given = typeof person === 'string' ? {id: person} : person;
  const id = readId(given.id) ?? '';
  return id === given.id ? given : {...given, id};
}
export const personId = (person: PersonOrId) => asPerson(person).id;

interface Authored {
  from?: PersonOrId | null;
  author?: PersonOrId | null;
  creator?: PersonOrId | null;
  clientId?: unknown;
}

/** Whether the signed-in user has written this message or post, or created this board. */
export function isOwn({from, author, creator}: Authored): boolean {
  const maker = from ?? author ?? creator;
  return !!maker && personId(maker) === getUserId();
}

/**
 * Returns the id of the local record. For the user's own messages, posts and boards, it is the client id,
 * because they were stored under it before they were sent. The client ids of other people are ignored,
 * because they could be the id of any record.
 */
const recordId = (item: Authored, serverId: unknown) =>
  ((isOwn(item) && readId(item.clientId)) || readId(serverId)) as string;
export const boardRecordId = (board: BoardObject) => recordId(board, board.id);
export const messageRecordId = (message: MessageObject) => recordId(message, message.messageId);
export const postRecordId = (post: PostObject) => recordId(post, post.postId);

/** Returns the list in reverse order, with only the last item of each id. */
export function uniqueFromEnd<T>(items: T[], idOf: (item: T) => unknown): T[] {
  const byId = new Map<unknown, T>();
  for (const item of [...items].reverse()) {
    const id = idOf(item);
    if (!byId.has(id)) byId.set(id, item);
  }
  return [...byId.values()];
}
