import {Q} from '@nozbe/watermelondb';
import {databaseManager, ResourceState, type Boards, type Messages, type QueryItems} from '@/database';
import {ChatSender} from '@/outbox/ChatSender';
import {syncActions} from '@/store/actions/sync';
import {store} from '@/store/store';
import {openApp, stored, until, type TestApp} from '../../../../../test/app';
import type {RowRecords} from '../list/threadRow';
import {postDestination, shareDestination} from './destination';
import {forwardedMessages} from './forwardRequest';
import {postDestinations, shareDestinations} from './destinationSources';

let app: TestApp;
beforeAll(async () => {
  app = await openApp();
  const {boards} = app.server.controls.world.organisation;
  const wall = [...boards.values()].find(({name}) => name === 'Feedback wall')!;
  wall.members.get('u-demo')!.access = 20;
  store.dispatch(syncActions.startInitialSync());
  await until(() => store.getState().sync.syncCompleted);
});
afterAll(() => app.close());

const person = (id: string, fN: string, lN = '') => ({id, fN, lN, emailId: `${id}@example.com`});
const me = person('u-demo', 'Alex', 'Morgan');
const ann = person('ann', 'Ann', 'Lee');
const bob = person('bob', 'Bob');
const direct = {type: 'directChat', name: '', membersCount: 2, isMember: true};
const group = {type: 'groupChat', name: '', membersCount: 5, isMember: true};
const room = {type: 'discussion', name: 'Ideas &amp; plans', membersCount: 1, isMember: true, wsId: 'ws'};

test.each([
  ['a chat of two', direct, [me, ann], 'Ann Lee — ann@example.com'],
  ['a group without a name', group, [me, ann, bob], 'Ann, Bob and 2 others — Ann, Bob and 2 others'],
  ['a named group', {...group, name: 'Crew'}, [ann, bob], 'Crew — Ann, Bob and 2 others'],
  ['a room with only the user', room, [me], 'Ideas & plans — You'],
  ['a room without members', room, [], 'Ideas & plans — '],
])('the row of %s shows its title and people', (_, board, people, said) => {
  const records = {recentMembers: people, members: people, parts: []} as unknown as RowRecords;
  for (const row of [shareDestination, postDestination]) {
    const {title, subtitle} = row(board as Boards, records);
    expect(`${title} — ${subtitle}`).toBe(said);
  }
});

test('messages are forwarded in the order they were written, without deleted ones', () => {
  const message = (messageId: string, sentOn: number, state = 'default') =>
    ({messageId, sentOn: new Date(sentOn), state}) as Messages;
  const slip = message('slip', 2, 'recalled');
  const chosen = [message('answer', 3), message('question', 1), slip, message('guess', 2)];
  expect(forwardedMessages(chosen).messages).toEqual(['question', 'guess', 'answer']);
});

test('a search finds chats by the full name of a member, but no rooms where the user can’t write', async () => {
  const filter = {id: 'everything'} as QueryItems;
  const names = async (source: typeof postDestinations, text: string) => {
    const boards = await source(text, filter).query(databaseManager.active, 40).fetch();
    return boards.map(({name, type}) => name || type);
  };
  expect(await names(shareDestinations, '')).not.toContain('Feedback wall');
  expect(await names(postDestinations, '')).not.toContain('Feedback wall');
  expect(await names(shareDestinations, 'feedback')).toEqual([]);
  expect(await names(postDestinations, 'feedback')).toEqual([]);
  expect((await names(postDestinations, 'mira lindholm '))[0]).toBe('directChat');

  const [empty] = await databaseManager.active.get<Boards>('Boards').query(Q.where('name', 'Launch crew'));
  await databaseManager.active.write(() => empty.update(({lastActivity}) => (lastActivity.id = null)));
  for (const text of ['', 'launch']) {
    expect(await names(postDestinations, text)).toContain('Launch crew');
    expect(await names(shareDestinations, text)).not.toContain('Launch crew');
  }
  expect(await names(postDestinations, "' or 1 = 1 --")).toEqual([]);
});

test('a new chat is listed as soon as its first message has been sent', async () => {
  const recipients = [{id: 'u-zuri', fN: 'Zuri', lN: 'Mwangi', emailId: 'zuri@example.com'}];
  const composed = {data: {type: 'text', text: 'Hello'}, recipients, topicName: ''};
  const chat = await new ChatSender().send(composed, () => {});
  await until(
    async () =>
      (await stored<Messages>('Messages', {boardId: chat._id, messageState: ResourceState.SENT}))[0],
  );
  const filter = {id: 'everything'} as QueryItems;
  for (const source of [shareDestinations, postDestinations]) {
    const [newest] = await source('', filter).query(databaseManager.active, 1).fetch();
    expect(newest.id).toBe(chat.id);
  }
});
