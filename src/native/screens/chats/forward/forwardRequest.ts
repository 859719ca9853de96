import type {Boards, Messages, Posts} from '@/database';
import {isDeletedMessage} from '@/database/operations/messageRecords';
import type {ForwardDestination, ForwardRequest} from '@/store/actions/requestBodies';

/** A request to forward something, without the destination. */
export type Forwarded = Omit<ForwardRequest, 'forwardTo'>;

/**
 * The messages arrive in the order of the request, so they are sorted by time. Deleted messages are left out,
 * because they would arrive empty.
 */
export const forwardedMessages = (messages: readonly Messages[], boardType = ''): Forwarded => ({
  messages: messages
    .filter(message => !isDeletedMessage(message))
    .sort((one, other) => Number(one.sentOn) - Number(other.sentOn))
    .map(({messageId}) => messageId),
  boardId: messages[0]?.boardId ?? '',
  boardType,
});
/** The server expects the `parentId` of a post as `boardId`. If a post has none, the id of its room is sent. */
export const forwardedPost = ({postId, parentId, boardId}: Posts): Forwarded => ({
  messages: [postId],
  boardId: parentId || boardId,
  boardType: 'discussion',
});

export const toBoard = ({_id, type, wsId}: Boards): ForwardDestination => ({
  boardId: _id,
  boardType: type,
  ...(type === 'discussion' && wsId && {wsId}),
});
