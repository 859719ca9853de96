import type {Boards} from '@/database';

/** The server's id of a chat's last message, if there is one. */
export async function lastMessageId(board: Boards): Promise<string | undefined> {
  try {
    const activity = await board.lastActivity.fetch();
    return (await activity?.message.fetch())?.messageId;
  } catch {
    return undefined;
  }
}
