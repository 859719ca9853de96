import {
  databaseManager,
  ResourceState,
  tableNames,
  type Boards,
  type Messages,
  type Person,
  type ReplyReference,
} from '@/database';
import {BoardsDao, boardPayload, messagePayload, MessagesDao, type PayloadInput} from '@/database/operations';
import {getUserId} from '@/lib/currentUser';
import {changesNothing, isOfDeleted, type Composition} from './edit';
import {UploadManager} from './UploadManager';

/** A message as it stands when the user presses send. */
export interface Composed {
  data: Composition;
  /** Nothing for a chat that begins with this message. */
  board?: Boards;
  recipients: Person[];
  topicName: string;
  /** The local record of the message that this one answers. */
  replyId?: string;
}

/** The message that another one answers, taken for that one alone. */
export interface Reply {
  /** Its local record. */
  id?: string;
  /** What should answer it could not be stored. */
  giveBack: () => void;
}

type Content = Pick<PayloadInput, 'data' | 'replyObj'>;

const findMessage = (id: string) => databaseManager.active.get<Messages>(tableNames.Messages).find(id);

/** Names the board that the answered message stands in, which for a private reply is another one. */
async function replyReference(id?: string): Promise<ReplyReference | undefined> {
  const message = id && (await findMessage(id).catch(() => undefined));
  if (!message || !message.messageId) return undefined;
  return {messageId: message.messageId, type: 'message', boardId: message.boardId};
}

/** An edited message takes the place of the old one, and goes on answering what that has answered. */
async function contentOf({data: {edit, ...data}, replyId}: Composed): Promise<Content> {
  if (!edit) return {data, replyObj: await replyReference(replyId)};
  if (await isOfDeleted(tableNames.Messages, edit)) throw new Error('The edited message was deleted.');
  const {messageId: eMsgId, replyTo: replyObj} = await findMessage(edit.id);
  return {data: {mediaList: edit.media, ...data, eId: edit.id, eMsgId}, replyObj};
}

/** Whom the server has to add when it makes the chat; a chat that it knows needs nobody. */
async function recipientsOf(board: Boards): Promise<Person[]> {
  if (board.boardState !== ResourceState.DRAFT) return [];
  const members = await board.members.fetch();
  return members.map(({id}) => id).filter(id => id !== getUserId());
}

/** Stores what is written in one chat screen and hands it to the send queue, one after another. */
export class ChatSender {
  private last: Promise<unknown> = Promise.resolve();
  /** The chat that the first message has made: the next one may come before the screen has switched to it. */
  private started?: Boards;

  /** Answers the chat that the message is in; fails when the message could not be stored. */
  send(composed: Composed, onBuilt: () => void): Promise<Boards> {
    const sending = this.last.then(() => this.sendNext(composed, onBuilt));
    this.last = sending.catch(() => {});
    return sending;
  }

  private async sendNext(composed: Composed, onBuilt: () => void): Promise<Boards> {
    const board = composed.board ?? this.started;
    if (board && (await changesNothing(tableNames.Messages, composed.data))) return board;
    const content = await contentOf(composed);
    if (!board) return this.begin(composed, content, onBuilt);
    const {_id: boardId, id: board_id, clientId: boardClientId} = board;
    const toList = await recipientsOf(board);
    const message = await messagePayload({toList, boardId, board_id, boardClientId, ...content});
    onBuilt();
    void UploadManager.addMessage(await MessagesDao.upsertNewMessage(message), board);
    return board;
  }

  private async begin(
    {recipients: toList, topicName}: Composed,
    content: Content,
    onBuilt: () => void,
  ): Promise<Boards> {
    const message = await messagePayload({toList, ...content});
    onBuilt();
    const {nMessage, nBoard} = await BoardsDao.upsertNewBoard(boardPayload({toList, topicName, message}));
    this.started = nBoard;
    void UploadManager.addMessage(nMessage, nBoard);
    return nBoard;
  }
}
