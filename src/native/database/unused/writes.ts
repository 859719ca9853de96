import {peopleOfItem, prepareUpsertContacts} from '../operations/contacts';
import {prepareUpsertMessages} from '../operations/messageRecords';
import {writeBatch} from '../operations/writing';
import {databaseManager} from '../databaseManager';
import type {MessageObject} from '../types';

/** Stores messages of one board, named by its record here, that tell nothing of what lies between them. */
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
