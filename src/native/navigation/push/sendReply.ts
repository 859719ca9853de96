import {ResourceState, type Boards} from '@/database';
import {messagePayload, MessagesDao} from '@/database/operations';
import {UploadManager} from '@/outbox';

/**
 * Sends what was written in the tray. It is stored first: should it not get through, it stands in the chat as failed
 * and can be sent again. Tells whether it was sent.
 */
export async function sendReply(text: string, board: Boards): Promise<boolean> {
  const {_id: boardId, id: board_id, clientId: boardClientId} = board;
  const data = {type: 'text' as const, text};
  const message = await MessagesDao.upsertNewMessage(
    await messagePayload({toList: [], boardId, board_id, boardClientId, data}),
  );
  await UploadManager.addMessage(message, board);
  return message.messageState === ResourceState.SENT;
}
