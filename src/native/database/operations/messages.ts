import {Q, type Database, type Model} from '@nozbe/watermelondb';
import {timeUuid} from '@/lib/ids';
import {present} from '@/lib/lists';
import {databaseManager} from '../databaseManager';
import {logFailure} from '../logFailure';
import type {Activities, Boards, Components, Messages, Posts} from '../models';
import {ResourceState, tableNames} from '../tableNames';
import type {ComponentPayload, MessageObject, Person} from '../types';
import {recountBadges} from './badges';
import {boardActivity, prepareBoardChanges, refreshRecentMembers} from './boardActivity';
import {componentValues, fileValues, prepareMessageComponents} from './componentRecords';
import {peopleOfItem, prepareUpsertContacts} from './contacts';
import {
  assign,
  changeFirst,
  fetchIn,
  findBoard,
  groupBy,
  inBackground,
  messageIdentity,
  orFail,
  prepareCreate,
  prepareDestroy,
  prepareLink,
  prepareUpdate,
  trueOrFail,
  writeBatch,
  type Values,
} from './writing';
import {prepareMembers, prepareUpsertRecentMembers} from './memberRecords';
import {findMessageUniqueBoardIds, messageValues, prepareUpsertMessages} from './messageRecords';
import type {OutgoingMessage} from './payloads';
import {reactionValues, reminderValues, type ReactionRecord, type ScheduledReminder} from './reactions';

/** A message written on this device has no sort time of its own, and an edit keeps the stored one. */
function outgoingValues(message: MessageObject): Values {
  const {sortTime: _, ...values} = messageValues(message);
  return values;
}

const prepareMessage = (record: Messages, message: MessageObject) => assign(record, outgoingValues(message));

/** Prepares a message written or edited on this device, with its people and parts. */
export async function prepareUpsertNewMessage(
  database: Database,
  message: OutgoingMessage,
): Promise<{messageRecord: Messages; objects: Model[]}> {
  const id = message.clientId || timeUuid();
  const board_id = message.board_id || message.boardClientId;
  const values = {...outgoingValues({...message, clientId: id}), ...(board_id && {board_id})};
  const [stored] = await fetchIn<Messages>(database, tableNames.Messages, 'id', [id]);
  const parts = await prepareMessageComponents(database, [{messageId: id, components: message.components}]);
  if (stored) return {messageRecord: prepareUpdate(stored, values), objects: parts};

  const author = prepareLink(database, tableNames.Members, message.author, 'author_message_id', id);
  const from = prepareLink(database, tableNames.Members, message.from, 'from_message_id', id);
  const recipients = await prepareMembers(database, [{messageId: id, members: message.to}]);
  const links = {id, author_id: author?.id, from_id: from?.id};
  return {
    messageRecord: prepareCreate<Messages>(database, tableNames.Messages, {...values, ...links}),
    objects: present([author, from, ...recipients, ...parts]),
  };
}

const clearsHistory = ({components}: MessageObject) =>
  components?.[0]?.componentData?.eventType === 'board_clear_history';

/** Moves the board up when the message is newer than all it knew. */
function prepareNewerActivity(database: Database, board: Boards, message: MessageObject, isUnread: boolean) {
  const delivered = message.deliveredOn && +new Date(message.deliveredOn);
  if ((delivered || Date.now()) <= +(board.sortTime ?? 0)) return [];
  const unreadCount = board.unreadCount + (isUnread ? 1 : 0);
  return prepareBoardChanges(database, [
    {
      board,
      activity: {message_id: messageIdentity(message)},
      values: delivered ? {sortTime: delivered, unreadCount} : undefined,
    },
  ]);
}

export const messagesOfBoard = (database: Database, board: Boards) =>
  database.get<Messages>(tableNames.Messages).query(Q.where('board_id', board.id));

async function deleteAllMessages(
  boardId: string,
  database: Database = databaseManager.active,
): Promise<true> {
  await writeBatch(database, async () => {
    const board = await findBoard(database, boardId);
    return board ? (await messagesOfBoard(database, board).fetch()).map(prepareDestroy) : [];
  }).catch(logFailure('clearing a chat'));
  return true;
}

/** What is being sent when the app is closed was cut off. */
async function failUnfinished(table: string) {
  const database = databaseManager.active;
  await writeBatch(database, async () => {
    const unfinished = await database
      .get<Messages | Posts>(table)
      .query(Q.where('messageState', ResourceState.SENDING))
      .fetch();
    return unfinished.map(record => prepareUpdate<Model>(record, {messageState: ResourceState.FAILED}));
  });
}

const changeByServerId = (messageId: string, values: Values) =>
  changeFirst(tableNames.Messages, 'messageId', messageId, values);

const activityOf = async (database: Database, board: Boards): Promise<Activities | undefined> =>
  (await fetchIn<Activities>(database, tableNames.Activities, 'id', present([board.lastActivity.id])))[0];

async function removeMessages(column: 'id' | 'messageId', value: string) {
  const database = databaseManager.active;
  await writeBatch(database, async () => {
    const removed = await fetchIn<Messages>(database, tableNames.Messages, column, [value]);
    const [board] = await fetchIn<Boards>(database, tableNames.Boards, 'id', present([removed[0]?.board.id]));
    const activity = board && (await activityOf(database, board));
    const destroyed = removed.map(prepareDestroy);
    if (!activity) return destroyed;

    const ids = removed.map(({id}) => id);
    const [newest] = await messagesOfBoard(database, board)
      .extend(Q.where('id', Q.notIn(ids)), Q.sortBy('sentOn', Q.desc), Q.take(1))
      .fetch();
    if (!newest) return [...destroyed, boardActivity.prepareUnrefLastActivity({activity})!];
    if (!ids.includes(activity.message.id ?? '')) return destroyed;
    return [...destroyed, prepareUpdate(activity, {message_id: newest.id})];
  });
}

/** What only the server's copy of a chat knows. */
const SERVER_COLUMNS = [
  'star',
  'notifications',
  'unreadCount',
  'lastReadId',
  'name',
  'emailId',
  'laMod',
  'createdOn',
];

/** A sync may have brought a chat while its user was writing to the same person anew: the two become one. */
async function prepareMerge(database: Database, board: Boards, _id: string): Promise<Model[]> {
  const twins = await fetchIn<Boards>(
    database,
    tableNames.Boards,
    '_id',
    [_id],
    Q.where('id', Q.notEq(board.id)),
  );
  if (!twins.length) return [];
  const ids = twins.map(({id}) => id);
  const messages = await fetchIn<Messages>(database, tableNames.Messages, 'board_id', ids);
  const known = Object.fromEntries(SERVER_COLUMNS.map(column => [column, twins[0]._getRaw(column)]));
  return [
    ...messages.map(message => prepareUpdate(message, {board_id: board.id})),
    ...twins.map(prepareDestroy),
    prepareUpdate(board, known),
  ];
}

type Recalled = {deepRecalled?: boolean};
const recallValues = ({deepRecalled}: Recalled): Values => ({deepRecalled, state: 'recalled'});

export const MessagesDao = {
  prepareUpsertNewMessage,
  prepareMessage,

  /** Stores a message that was just written or edited here, before it is sent. */
  async upsertNewMessage(message: OutgoingMessage): Promise<Messages> {
    const database = databaseManager.active;
    let stored!: Messages;
    await writeBatch(database, async () => {
      const {messageRecord, objects} = await prepareUpsertNewMessage(database, message);
      stored = messageRecord;
      return [messageRecord, ...objects];
    });
    if (message.boardId) refreshRecentMembers(database, message.boardId);
    return stored;
  },

  /** Stores one message from the server; a newer one becomes the board's last activity. */
  async updateMessage(message: MessageObject, incrementUnread = false): Promise<void> {
    const database = databaseManager.active;
    const {boardId = ''} = message;
    // Asked for first, so that the event itself remains as the chat's only message.
    if (clearsHistory(message)) inBackground(deleteAllMessages(boardId, database));
    await writeBatch(database, async () => {
      const board = await findBoard(database, boardId);
      if (!board) return [];
      return [
        ...(await prepareUpsertContacts(database, peopleOfItem(message))),
        ...(await prepareUpsertMessages(database, [{boardId: board.id, messages: [message]}])),
        ...(await prepareNewerActivity(database, board, message, incrementUnread)),
      ];
    }).catch(logFailure('storing a message'));
    recountBadges(database);
    if (boardId) refreshRecentMembers(database, boardId);
  },

  /** Stores a page of one board's messages. */
  async upsertMessages({board_id, messages}: {board_id: string; messages: MessageObject[]}): Promise<void> {
    const database = databaseManager.active;
    await writeBatch(database, async () => [
      ...(await prepareUpsertContacts(database, messages.flatMap(peopleOfItem))),
      ...(await prepareUpsertMessages(database, [{boardId: board_id, messages}])),
    ]);
  },

  /** The task that stores messages of several boards. */
  updateMessages:
    (
      {messages, sync = false}: {messages: MessageObject[]; sync?: boolean},
      database: Database = databaseManager.active,
    ) =>
    async (): Promise<void> => {
      const boardIds = findMessageUniqueBoardIds({messages});
      try {
        await writeBatch(database, async () => {
          const boards = await fetchIn<Boards>(database, tableNames.Boards, '_id', boardIds);
          const byBoard = groupBy(messages, ({boardId}) => boardId ?? '');
          return [
            ...(await prepareUpsertContacts(database, messages.flatMap(peopleOfItem))),
            ...(await prepareUpsertMessages(
              database,
              boards.map(({id, _id}) => ({boardId: id, messages: byBoard.get(_id)})),
            )),
          ];
        });
      } finally {
        if (!sync) await writeBatch(database, () => prepareUpsertRecentMembers(database, boardIds));
      }
    },

  /** With the server's copy the message also gets the ids by which it can be edited, answered and recalled. */
  updateMessageStatus: ({
    message,
    status,
    data,
  }: {
    message: Messages;
    status: ResourceState;
    data?: Pick<MessageObject, 'messageId' | 'boardId'>;
  }): Promise<void> =>
    writeBatch(message.database, () => {
      const {messageId, boardId} = data ?? {};
      return [
        prepareUpdate(message, {
          messageState: status,
          ...(messageId && {messageId}),
          ...(boardId && {boardId}),
        }),
      ];
    }),

  updateMessageSendingStatus: () => failUnfinished(tableNames.Messages),
  updatePostsSendingStatus: () => failUnfinished(tableNames.Posts),

  /** A chat that began on this device now exists on the server. */
  updateBoardId: ({
    board,
    message,
    data,
  }: {
    board: Boards;
    message: Messages;
    data: {id: string; creator?: Person};
  }): Promise<void> =>
    writeBatch(board.database, async () => {
      const {database, id} = board;
      const creator = prepareLink(database, tableNames.BoardMembers, data.creator, 'creator_board_id', id);
      const sent = {_id: data.id, boardState: ResourceState.SENT, ...(creator && {creator_id: creator.id})};
      return [
        ...(await prepareMerge(database, board, data.id)),
        ...present([creator]),
        prepareUpdate(board, sent),
        prepareUpdate(message, {boardId: data.id}),
      ];
    }),

  async updateReactions(reactions: ReactionRecord, messageId: string): Promise<void> {
    await changeByServerId(messageId, reactionValues(reactions));
  },

  async updateReminder(reminder: ScheduledReminder, messageId: string): Promise<void> {
    await changeByServerId(messageId, reminderValues(reminder));
  },

  /** The message was deleted for everyone. */
  updateDeleteMessage: (message: Recalled & {messageId?: string}) =>
    trueOrFail(async () =>
      recountBadges(await changeByServerId(message.messageId ?? '', recallValues(message))),
    ),

  deleteMessage: (message: Recalled & {id: string}) =>
    trueOrFail(() => changeFirst(tableNames.Messages, 'id', message.id, recallValues(message))),

  /** Removes a message here; the newest that remains becomes the chat's last activity. */
  deleteMessageObject: (messageId: string) => trueOrFail(() => removeMessages('messageId', messageId)),

  /** The same for a message that the server never got. */
  deleteUnsentMessage: (id: string) => trueOrFail(() => removeMessages('id', id)),

  deleteAllMessages: (boardId: string) => deleteAllMessages(boardId),

  async getSingleMessage(messageId: string): Promise<Messages | undefined> {
    const {active} = databaseManager;
    return (await fetchIn<Messages>(active, tableNames.Messages, 'messageId', [messageId]))[0];
  },

  /** A part on its own, for an upload that belongs to no message. */
  upsertNewComponent: (component: ComponentPayload): Promise<Components> =>
    orFail('error in upsertNewComponent', async () => {
      const database = databaseManager.active;
      let stored!: Components;
      await writeBatch(database, () => {
        const file =
          component.fileMeta && prepareCreate(database, tableNames.FileMetas, {...fileValues(component)});
        const values = {...componentValues(component), fileMeta_id: file?.id};
        stored = prepareCreate<Components>(database, tableNames.Components, values);
        return file ? [file, stored] : [stored];
      });
      return stored;
    }),
};
