import type {Database, Model} from '@nozbe/watermelondb';
import type {Messages} from '../models';
import {ResourceState, tableNames} from '../tableNames';
import type {MessageObject} from '../types';
import {prepareMessageComponents} from './componentRecords';
import {
  assign,
  collect,
  columnValues,
  isGiven,
  isPending,
  messageIdentity,
  matchStored,
  prepareRow,
  prepareLink,
  prepareIfChanged,
  type Copies,
  type Values,
} from './writing';
import {prepareMembers} from './memberRecords';
import {REACTION_FIELDS} from './reactions';

const FIELDS = {
  plain: [
    'clientId',
    'messageId',
    'encrypted',
    'highImportance',
    'isSender',
    'secureEmail',
    'forward',
    'memo',
    'deepRecalled',
    'unread',
    'groupMessage',
    'isPolicySet',
    'isEdited',
    'everyoneMentioned',
    'allRead',
    'name',
    'desc',
    'boardId',
    'views',
    'msgNo',
    'state',
    'namespaceId',
    'retentionState',
    ...REACTION_FIELDS.plain,
  ],
  json: [...REACTION_FIELDS.json, 'logo', 'componentsCount', 'remind', 'replyTo', 'linkPreviews', 'mentions'],
  times: ['sentOn', 'sortTime', 'deliveredOn'],
};

// What the object lacks is cleared.
export const messageValues = (message: MessageObject, copies?: Copies): Values =>
  Object.assign(columnValues(FIELDS, message, copies), {
    messageState: message.messageState || ResourceState.SENT,
  });

export const prepareMessage = (record: Messages, message: MessageObject) =>
  assign(record, messageValues(message));

export interface MessagesOfBoard {
  /** The board's record id. */
  boardId: string;
  messages?: MessageObject[] | null;
}

/** Stores messages of any number of boards with their people and parts. */
export const prepareUpsertMessages = (database: Database, boards: MessagesOfBoard[]): Promise<Model[]> =>
  collect(async add => {
    const entries = await matchStored<Messages, MessageObject>(
      database,
      tableNames.Messages,
      boards.map(({boardId, messages}) => ({boardId, items: messages})),
      messageIdentity,
    );
    if (!entries.length) return;
    const fresh = entries.filter(({record}) => !record);
    const withoutPending = entries.filter(({record}) => !record?._preparedState);

    const recipients = fresh.map(({id, item}) => ({messageId: id, members: item.to}));
    add(await prepareMembers(database, recipients));
    const parts = withoutPending.map(({id, item}) => ({messageId: id, components: item.components}));
    add(await prepareMessageComponents(database, parts));

    for (const {id, boardId, item: message, record} of entries) {
      if (record) {
        add(isPending(record) ? record : prepareIfChanged(record, messageValues(message)));
        continue;
      }
      const author = prepareLink(database, tableNames.Members, message.author, 'author_message_id', id);
      const from = prepareLink(database, tableNames.Members, message.from, 'from_message_id', id);
      add(author);
      add(from);
      const links = {id, board_id: boardId, author_id: author?.id, from_id: from?.id};
      add(prepareRow(database, tableNames.Messages, Object.assign(messageValues(message, isGiven), links)));
    }
  });

/** The server ids of the boards that the messages belong to, read from the last message to the first. */
export const findMessageUniqueBoardIds = ({messages}: {messages: MessageObject[]}) => [
  ...new Set([...messages].reverse().map(({boardId}) => boardId as string)),
];
