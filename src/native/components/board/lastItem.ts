import type {Boards} from '@/database';

const lastActivity = (board: Boards) => board.lastActivity.fetch().catch(() => undefined);

/** Returns the server's id of a chat's last message, if there is one. */
export async function lastMessageId(board: Boards): Promise<string | undefined> {
  const message = await (await lastActivity(board))?.message.fetch().catch(() => undefined);
  return message?.messageId;
}

/** Returns the server's id of a room's last post, if there is one. */
export async function lastPostId(board: Boards): Promise<string | undefined> {
  const post = await (await lastActivity(board))?.post.fetch().catch(() => undefined);
  return post?.postId;
}
