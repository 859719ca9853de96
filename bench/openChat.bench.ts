import {createElement, type ComponentProps} from 'react';
import {databaseManager, tableNames, type Boards, type MessageObject, type UserObject} from '@/database';
import {MessagesDao, SyncDao} from '@/database/operations';
import {messageWindow} from '@/screens/chats/conversation/ChatTimeline';
import MessagesListView from '@/screens/chats/conversation/MessagesListView';
import {draw, drawFreely, keepWhole, measureList, timed} from './drawing';

// The phone's own abilities aren't measured.
jest.mock('@/platform/permissions', () => ({}));
jest.mock('@/platform/audioPlayer', () => ({isAddress: () => true}));
jest.mock('@/platform/files', () => ({}));

const FEW = 50;
const MANY = 20_000;
const START = Date.UTC(2026, 0, 1);
const MINUTE = 60_000;

const people: UserObject[] = ['Ann', 'Bo', 'Cai'].map((fN, at) => ({id: `u${at}`, fN, lN: 'Ash'}));

const message = (at: number): MessageObject => ({
  clientId: `client-${at}`,
  messageId: `message-${at}`,
  boardId: 'board',
  from: people[at % 3],
  author: people[at % 3],
  sentOn: START + at * MINUTE,
  deliveredOn: START + at * MINUTE,
  state: 'default',
  groupMessage: true,
  components: [{componentId: 'c', componentType: 'text', componentBody: `Message ${at}`}],
});

const nothing = () => {};

const host = {
  isParticipantFound: true,
  isGroupChat: true,
  boardId: 'board',
  unreadCount: 0,
  askForPage: async () => [],
  ...Object.fromEntries(
    [
      'onRef onPress markBoardAsSeen setActiveBoard storeForwardMessage',
      'setSearchMode findMessage setReplyToMessage replyToPrivate showEditText showMsgTraceInfo',
      'reactMessage setMessageReminder',
    ]
      .join(' ')
      .split(' ')
      .map(name => [name, nothing]),
  ),
} as unknown as ComponentProps<typeof MessagesListView>;

/** Draws the chat until the text of its newest message is there. */
async function open(text: string) {
  const board = await databaseManager.active.get<Boards>(tableNames.Boards).find('board');
  return draw(createElement(MessagesListView, {...host, board}), text);
}

async function measure(name: string, count: number) {
  databaseManager.setActiveDB(name);
  const messages = Array.from({length: count}, (_, at) => message(at));
  const board = {id: 'board', type: 'groupChat', name: 'Chat', isMember: true, members: people};
  await SyncDao.initialSync({
    msgBoardsData: {boards: [{...board, messages, sortTime: START}], resolveMembers: people},
  });
  await keepWhole('board', START + (count - 1) * MINUTE);
  const {opening, arrival, close} = await measureList({
    name,
    count,
    textOf: at => `Message ${at}`,
    open,
    receive: at => MessagesDao.updateMessage(message(at)),
  });
  close();
  const search = await timed(() =>
    messageWindow(databaseManager.active, 'board', nothing).search('Message 1'),
  );
  return {opening, arrival, search};
}

/** What an open chat costs, and that this doesn't grow with the number of its messages. */
export async function run() {
  drawFreely();
  await measure('first', FEW); // the code is compiled as it first runs
  const few = await measure('few', FEW);
  const many = await measure('many', MANY);
  return [
    {name: `Opening a chat of ${MANY} messages`, value: many.opening, unit: 'ms', limit: 100},
    {name: `… against one of ${FEW}`, value: many.opening / few.opening, unit: 'x', limit: 2},
    {name: `A new message in the chat of ${MANY}`, value: many.arrival, unit: 'ms', limit: 50},
    {name: `… against the one of ${FEW}`, value: many.arrival / few.arrival, unit: 'x', limit: 2},
    {name: `Searching the chat of ${MANY}`, value: many.search, unit: 'ms', limit: 100},
  ];
}
