import {peopleOfItem, prepareUpsertContacts} from '../operations/contacts';
import {prepareUpsertMessages} from '../operations/messageRecords';
import {writeBatch} from '../operations/writing';
import {databaseManager} from '../databaseManager';
import type {MessageObject} from '../types';

/**
 * Stores single messages of one board. Other messages between them may still be missing. `board_id` is the id
 * of the board's record.
 */
export async function upsertMessages({
  board_id,
  messages,
}: {
  board_id: string;
  messages: MessageObject[];
}): Promise<void> {
  const database = databaseManager.active;
  await writeBatch(database, async () => [
    ...(await prepareUpsertContacts(database, messages.flatMap(peopleOfItem))),
    ...(await prepareUpsertMessages(database, [{boardId: board_id, messages}])),
  ]);
}
