import {BoardsDao} from '@/database/operations';
import type {Boards} from '@/database';
import {applyPresenceEvent} from '@/store/presence/applyPresenceEvent';
import {text, type TestApp} from './app';

/**
 * Creates a chat that looks as if it was started on this phone: its id in the local database isn't the
 * server's id.
 */
export async function newChat(app: TestApp, ...people: string[]): Promise<Boards> {
  const me = await app.as('demo');
  const members = people.map(userId => ({userId}));
  const wish = {type: 'groupChat', name: 'Lunch', members, clientId: `local-${Math.random()}`};
  const {body} = await me.post('api/1.1/zv/ws/:accountId/boards', wish);
  const [board] = body.boards;
  await BoardsDao.updateBoard({...board, clientId: wish.clientId});
  return (await BoardsDao.getSingleBoard(board.id))!;
}

/** Sends a message as this person, and returns it. The app doesn't get an event about it. */
export async function messageFrom(app: TestApp, name: string, boardId: string, body: string) {
  const sender = await app.as(name);
  const message = {clientId: `${name} ${body}`, components: text(body)};
  return (await sender.post(`api/1.1/zv/boards/${boardId}/messages`, message)).body.message;
}

/** Passes an event about a message to the app, as if it came from the server. */
export const receive = (t: string, message: any) =>
  applyPresenceEvent({
    customdata: {t, ed: {id: message.messageId, boardId: message.boardId}},
    payload: {message},
  });

export const messagesIn = ({server}: TestApp, boardId: string) =>
  server.controls.world.organisation.messages.get(boardId) ?? [];

/** Returns the server's record of the user's chat with this person. */
export const directChatWith = ({server}: TestApp, person: string) =>
  [...server.controls.world.organisation.boards.values()].find(
    ({type, members}) => type === 'directChat' && members.has('u-demo') && members.has(person),
  );
