import {decode} from 'he';
import {
  databaseManager,
  ResourceState,
  tableNames,
  type Boards,
  type Components,
  type Messages,
  type Person,
  type ReplyReference,
} from '@/database';
import {
  BoardsDao,
  boardPayload,
  messagePayload,
  MessagesDao,
  type ComposeData,
  type MediaListItem,
  type PayloadInput,
} from '@/database/operations';
import {getUserId} from '@/lib/currentUser';
import {UploadManager} from './UploadManager';

/** A message as it stands when the user presses send. */
export interface Composed {
  data: ComposeData;
  /** Nothing for a chat that begins with this message. */
  board?: Boards;
  recipients: Person[];
  topicName: string;
  /** Local records: the message that this one answers, and the one that it takes the place of. */
  replyId?: string;
  editedId?: string;
}

const findMessage = (id: string) => databaseManager.active.get<Messages>(tableNames.Messages).find(id);

/** The files that an edited message keeps. */
const keptMedia = (components: Components[]): MediaListItem[] =>
  components
    .filter(({componentType}) => componentType !== 'text')
    .map(({componentId, componentType, thumbnailURL}) => ({
      componentId,
      type: componentType,
      uri: thumbnailURL,
    }));

/** What there is to edit in a stored message; nothing when it can't be read. */
export async function readEdited(id: string) {
  try {
    const message = await findMessage(id);
    const components = await message.components.fetch();
    const text = components.find(({componentType}) => componentType === 'text')?.componentBody ?? '';
    return {boardId: message.board.id, text: decode(text), media: keptMedia(components)};
  } catch {
    return undefined;
  }
}

/** Names the board that the answered message stands in, which for a private reply is another one. */
async function replyReference(id?: string): Promise<ReplyReference | undefined> {
  const message = id && (await findMessage(id).catch(() => undefined));
  if (!message || !message.messageId) return undefined;
  return {messageId: message.messageId, type: 'message', boardId: message.boardId};
}

/** Without a list of its own an edit keeps the files that the message has. */
async function editOf(id: string, board?: Boards, files?: MediaListItem[]): Promise<Partial<ComposeData>> {
  const message = await findMessage(id);
  // Set in another chat, which this one has covered since.
  if (message.board.id !== board?.id) return {};
  const mediaList = files ?? keptMedia(await message.components.fetch());
  return {eId: id, eMsgId: message.messageId, mediaList};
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
    const replyObj = await replyReference(composed.replyId);
    const edit = composed.editedId ? await editOf(composed.editedId, board, composed.data.mediaList) : {};
    const data = {...composed.data, ...edit};
    if (!board) return this.begin(composed, {data, replyObj}, onBuilt);
    const {_id: boardId, id: board_id, clientId: boardClientId} = board;
    const toList = await recipientsOf(board);
    const message = await messagePayload({toList, boardId, board_id, boardClientId, data, replyObj});
    onBuilt();
    UploadManager.addMessage(await MessagesDao.upsertNewMessage(message), board);
    return board;
  }

  private async begin(
    {recipients: toList, topicName}: Composed,
    content: Pick<PayloadInput, 'data' | 'replyObj'>,
    onBuilt: () => void,
  ): Promise<Boards> {
    const message = await messagePayload({toList, ...content});
    onBuilt();
    const {nMessage, nBoard} = await BoardsDao.upsertNewBoard(boardPayload({toList, topicName, message}));
    this.started = nBoard;
    UploadManager.addMessage(nMessage, nBoard);
    return nBoard;
  }
}
