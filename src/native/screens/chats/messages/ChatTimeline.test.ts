import {databaseManager, ResourceState, type MessageObject, type Messages} from '@/database';
import {boardPayload, BoardsDao, messagePayload, MessagesDao} from '@/database/operations';
import {moment} from '@/lib/responseAge';
import {socketState} from '@/lib/socketState';
import {emptyDatabases} from '../../../../../test/databases';
import {signIn} from '../../../../../test/signIn';
import {travelTo} from '../../../../../test/timeZone';
import {until} from '../../../../../test/until';
import {ChatTimeline, isDay, type ChatRow, type MessageItem} from './ChatTimeline';
import type {FindMessage} from './messageContents';

const bo = {id: 'bo', fN: 'Bo', lN: 'Lee'};
const NOON = new Date(2026, 5, 1, 12).getTime();

const message = (at: number, more: Partial<MessageObject> = {}): MessageObject => ({
  messageId: `m${at}`,
  boardId: 'chat',
  from: bo,
  sentOn: NOON + at * 60_000,
  deliveredOn: NOON + at * 60_000,
  components: [{componentId: 'c', componentType: 'text', componentBody: `Text ${at}`}],
  ...more,
});

let rows: ChatRow[];
let timeline: ChatTimeline;
const items = () => rows.filter((row): row is MessageItem => !isDay(row));
const shown = () => items().map(({message: {messageId}}) => messageId);
const stored = (id: string) => databaseManager.active.get<Messages>('Messages').find(id);
const numbers = (newest: number, oldest: number) =>
  Array.from({length: newest - oldest + 1}, (_, at) => `m${newest - at}`);

function open(findMessage: FindMessage = () => {}) {
  timeline = new ChatTimeline(databaseManager.active, 'chat', findMessage, now => {
    rows = now;
  });
  return timeline.window;
}

beforeEach(async () => {
  await emptyDatabases();
  await signIn('ada');
  await BoardsDao.updateBoard({id: 'chat', type: 'groupChat', members: [bo, {id: 'ada'}]});
  const messages = Array.from({length: 100}, (_, at) => message(at));
  const place = {isNewest: true, hasOlder: false};
  await MessagesDao.storePage({board_id: 'chat', messages, place, askedAt: moment()});
});
afterEach(() => timeline.close());

test('the timeline shows the newest messages, then older pages and new messages', async () => {
  const window = open();
  await window.showNewest(10);
  await timeline.settled();
  expect(shown()).toEqual(numbers(99, 90));

  await window.showOlder(5);
  await MessagesDao.updateMessage(message(100));
  await until(() => shown()[0] === 'm100');
  expect(shown()).toEqual(numbers(100, 85));
});

test('the oldest item of a chat is hidden until all messages after it are stored', async () => {
  await BoardsDao.updateBoard({id: 'new', type: 'groupChat', members: [bo, {id: 'ada'}]});
  const board = (await BoardsDao.getSingleBoard('new'))!;
  const of = (at: number, more?: Partial<MessageObject>) => message(at, {boardId: 'new', ...more});
  await MessagesDao.updateMessages({messages: [of(203), of(200, {messageId: 'new'})]})();
  const shownLists: string[] = [];
  timeline = new ChatTimeline(
    databaseManager.active,
    board.id,
    () => {},
    now => {
      rows = now;
      shownLists.push(shown().join());
    },
  );
  await timeline.window.showNewest(10);
  const messages = [of(203), of(202), of(201)];
  const place = {isNewest: true, hasOlder: false};
  await MessagesDao.storePage({board_id: board.id, messages, place, askedAt: moment()});
  await until(() => timeline.isSettled && shown().length === 4);
  expect([...new Set(shownLists)]).toEqual(['m203', 'm203,m202,m201,new']);
});

test('a message that the user looks up is shown even if the list loads an older page at the same time', async () => {
  const window = open();
  await window.showNewest(10);
  const item = (await window.find({serverId: 'm20'}))!;
  await Promise.all([window.showAround(item, 5), window.showOlder(5)]);
  await timeline.settled();
  expect(shown()).toContain('m20');
});

test('an unsent message stays below new ones, even if the clock of the phone is slow', async () => {
  await MessagesDao.updateMessage(message(100));
  const window = open();
  await window.showNewest(10);
  const board = await BoardsDao.getSingleBoard('chat');
  jest.spyOn(Date, 'now').mockReturnValue(NOON);
  const write = async (text: string) =>
    MessagesDao.upsertNewMessage(await messagePayload({boardId: 'chat', board_id: board!.id, data: {text}}));
  const [first, second] = [await write('first'), await write('second')];
  jest.restoreAllMocks();
  const order = () => items().map(({message: {id}}) => id);
  await until(() => order()[0] === second.id);
  await MessagesDao.updateMessage(message(101));
  const data = {messageId: 'sent', sentOn: NOON + 102 * 60_000};
  await MessagesDao.updateMessageStatus({message: first, status: ResourceState.SENT, data});
  await until(() => shown()[1] === 'sent');
  expect(shown().slice(2, 4)).toEqual(['m101', 'm100']);
  await MessagesDao.updateMessageStatus({message: second, status: ResourceState.FAILED});
  expect(order()[0]).toBe(second.id);
});

test('a chat that isn’t on the server yet shows all its messages and has no gap', async () => {
  const first = await messagePayload({toList: [bo], data: {text: 'first'}});
  const {nBoard} = await BoardsDao.upsertNewBoard(boardPayload({toList: [bo, {id: 'cy'}], message: first}));
  const place = {boardId: nBoard._id, board_id: nBoard.id, boardClientId: nBoard.clientId};
  await MessagesDao.upsertNewMessage(await messagePayload({...place, data: {text: 'second'}}));
  timeline = new ChatTimeline(
    databaseManager.active,
    nBoard.id,
    () => {},
    now => (rows = now),
  );
  await timeline.window.showNewest(10);
  await timeline.settled();
  expect([items().length, timeline.window.isComplete]).toEqual([2, true]);
});

test('the timeline can show an old message with its neighbours and then lead back to the newest one', async () => {
  const window = open();
  await window.showNewest(10);
  await window.showAround(await stored('m0'), 5);
  await timeline.settled();
  expect(shown().slice(0, 5)).toEqual(numbers(5, 1));
  expect(window.isAtNewest).toBe(false);

  await MessagesDao.updateMessage(message(100));
  await timeline.settled();
  expect(shown()[0]).toBe('m5');
  while (await window.showNewer(40));
  await timeline.settled();
  expect(shown()[0]).toBe('m99'); // m100 is hidden, because messages between m99 and m100 may be missing

  const place = {joins: NOON + 99 * 60_000, isNewest: true};
  await MessagesDao.storePage({board_id: 'chat', messages: [message(100)], place, askedAt: moment()});
  await window.showNewer(40);
  await timeline.settled();
  expect([window.isAtNewest, shown().length]).toEqual([true, 101]);
});

test('a row stays the same object until its content changes', async () => {
  const window = open();
  await window.showNewest(3);
  await timeline.settled();
  const before = items();
  const edited = [{componentId: 'c', componentType: 'text', componentBody: 'Edited'}];
  await MessagesDao.updateMessages({
    messages: [message(99), message(98, {components: edited}), message(97)],
  })();
  await until(() => items()[1] !== before[1]);
  await timeline.settled();
  expect(items().map((item, at) => item === before[at])).toEqual([true, false, true]);
  expect(items()[1].content.components[0].componentBody).toBe('Edited');
});

test('a reply quotes the stored message, or loads it from the server', async () => {
  const replyTo = (messageId: string) => ({replyTo: {messageId, type: 'message', boardId: 'chat'}});
  await MessagesDao.updateMessages({
    messages: [message(100, replyTo('m1')), message(101, replyTo('elsewhere'))],
  })();
  const asked: string[] = [];
  const window = open((messageId, onResponse) => {
    asked.push(messageId);
    if (asked.length === 1) return; // no response, as without a connection
    const components = [{componentType: 'text', componentBody: 'From the server'}];
    setTimeout(() => onResponse({messageId, components, from: {id: 'x', fN: 'Xi'}}));
  });
  await window.showNewest(2);
  await until(() => asked.length);
  socketState.opened();
  socketState.caughtUp(moment());
  await until(() => items()[0]?.content.reply);
  socketState.closed();
  const quotes = items().map(({content: {reply}}) => [reply?.from?.fN, reply?.components[0].componentBody]);
  expect(quotes).toEqual([
    ['Xi', 'From the server'],
    ['Bo', 'Text 1'],
  ]);
  expect(asked).toEqual(['elsewhere', 'elsewhere']);

  const before = items()[1].content;
  expect(await window.search('Text 1')).toContain('m1');
  await MessagesDao.updateMessages({messages: [message(1, {state: 'recalled'})]})();
  await until(() => items()[1].content !== before);
  expect(items()[1].content.reply?.message.state).toBe('recalled');
  expect(await window.search('Text 1')).not.toContain('m1');

  const recalled = MessagesDao.updateDeleteMessage({messageId: 'elsewhere'});
  await expect(recalled).rejects.toBeDefined(); // the message "elsewhere" isn't stored
  const quoteState = () => items()[0].content.reply?.message.state;
  await until(() => quoteState() === 'recalled');
  await MessagesDao.updateMessage(message(101, {...replyTo('elsewhere'), likeCount: 1}));
  await timeline.settled();
  expect(quoteState()).toBe('recalled');
});

test.each([
  ['R&D', true],
  ['r&d budget ', true],
  ['amp', false],
  ['für ÄRZTE', true],
])(
  'a search for "%s" looks in the displayed text, not in the stored HTML (message found: %s)',
  async (text, isFound) => {
    const components = [
      {componentId: 'a', componentType: 'text', componentBody: 'The R&amp;D budget f&#xFC;r &Auml;rzte'},
    ];
    await MessagesDao.updateMessages({messages: [message(200, {components})]})();
    expect(await open().search(text)).toEqual(isFound ? ['m200'] : []);
  },
);

test('the times of messages change when the user returns in another time zone', async () => {
  await open().showNewest(10);
  await timeline.settled();
  expect(items()[0].prettifiedTime).toBe('1:39 PM');
  await travelTo('Asia/Tokyo');
  await timeline.settled();
  expect(items()[0].prettifiedTime).toBe('10:39 PM');
  await travelTo('UTC');
});
