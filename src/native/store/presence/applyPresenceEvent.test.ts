import {databaseManager, tableNames, type Boards, type Messages} from '@/database';
import {BoardsDao} from '@/database/operations';
import {signIn} from '../../../../test/signIn';
import {until} from '../../../../test/until';
import {notificationActions, type PresenceEvent} from '../actions/notification';
import type {AppAction} from '../reducer';
import {store} from '../store';
import {applyPresenceEvents, followLiveUpdates} from './listeners';

const heard: AppAction[] = [];
let stops: (() => void)[];

beforeAll(async () => {
  await signIn('me');
  // Requests are carried out by the features' tasks; here it counts which are made.
  const {dispatch} = store;
  jest.spyOn(store, 'dispatch').mockImplementation(action => {
    if (action.type.startsWith('NOTIFICATION') && !action.type.startsWith('NOTIFICATIONS')) dispatch(action);
    else heard.push(action);
    return action;
  });
  stops = [applyPresenceEvents(), followLiveUpdates()];
});
afterAll(() => stops.forEach(stop => stop()));
beforeEach(() => {
  heard.length = 0;
});

type Custom = PresenceEvent['customdata'];
const tell = (t: string, payload?: unknown, more: Custom = {}, event: PresenceEvent = {}) =>
  store.dispatch(notificationActions.setNotification({customdata: {t, ...more}, payload, ...event}));

const room = {id: 'b1', type: 'discussion', wsId: 'w1'};
const chat = {id: 'b2', type: 'directChat'};
const post = {postId: 'p1'};
const message = {messageId: 'm1'};

test.each<[string, unknown, Custom, Partial<AppAction>[]]>([
  ['wu', {ws: {id: 'w1'}}, {}, [{type: 'UPDATE_WORKSPACE', payload: {id: 'w1'}}]],
  ['wd', {ws: {id: 'w1', isWsDeleted: true}}, {}, [{type: 'DELETE_WORKSSPACE_DB', wsId: 'w1'}]],
  ['wd', {ws: {id: 'w1'}}, {}, []],
  ['p', {post}, {}, [{payload: {response: post, flag: 'addPost', t: 'p'}}]],
  ['pt', {post}, {}, [{payload: {response: post, flag: 'addPost'}}]],
  ['pc', {post}, {}, [{payload: {response: post, flag: 'addComment'}}]],
  ['pe', {post}, {ed: {isMetaUpdated: true}}, [{type: 'UPDATE_POST', payload: {flag: 'updatePost'}}]],
  ['pe', {post}, {}, [{type: 'UPDATE_POST_COMPONETS', payload: {response: {isMetaUpdated: false}}}]],
  ['baa', {board: room}, {}, [{payload: {response: room, flag: 'updateDiscussion'}}, {type: 'GET_MEMBERS'}]],
  ['bu', {board: chat}, {}, [{type: 'UPDATE_MESSAGE_BOARD', payload: chat}]],
  ['bd', {board: chat}, {ed: {boardId: 'b2'}}, [{type: 'deleteThreadChatFromDB', boardId: 'b2'}]],
  ['m', {message}, {}, [{type: 'UPDATE_MESSAGE', payload: message, t: 'm'}]],
  ['med', {message}, {event: 'zv_message_edit'}, [{type: 'UPDATE_MESSAGE', t: 'med'}]],
  [
    'med',
    {boardId: 'b2', lastMsgReadId: 'm1'},
    {},
    [{type: 'MARK_MSGS_READ_REQUEST', params: {boardId: 'b2'}}],
  ],
  ['m', undefined, {}, []],
  ['unknown', {message}, {}, []],
])('"%s" with %j asks the right feature', (t, payload, custom, expected) => {
  tell(t, payload, custom);
  expect(heard).toMatchObject(expected);
});

test('events of one tick are all applied, in order, each with its bell count', () => {
  tell('m', {message: {messageId: '1'}}, {}, {nStats: {bell: 2}});
  tell('m', {message: {messageId: '2'}}, {}, {nStats: {bell: 0}});
  tell('none', {}, {}, {nStats: {bell: -1}});
  expect(heard).toMatchObject([
    {payload: {messageId: '1'}},
    {type: 'NOTIFICATIONS_COUNT_SUCCESS', bellCount: 2},
    {payload: {messageId: '2'}},
    {type: 'NOTIFICATIONS_COUNT_SUCCESS', bellCount: 0},
  ]);
});

test('only an update of the profile reloads it', () => {
  store.dispatch(notificationActions.setLiveActionNotification({entity: 'profile', action: 'create'}));
  store.dispatch(notificationActions.setLiveActionNotification({entity: 'profile', action: 'update'}));
  expect(heard).toEqual([{type: 'ZOLVA_PROFILE'}]);
});

test('the local copy follows at once, and records that are not in it do no harm', async () => {
  const escaped = jest.fn();
  process.on('unhandledRejection', escaped);
  const warned = jest.spyOn(console, 'warn').mockImplementation(() => {});
  await BoardsDao.updateBoard({
    ...chat,
    isMember: true,
    messages: [{...message, boardId: 'b2', components: [], deliveredOn: 1, sortTime: 1}],
  });
  tell('md', {message: {messageId: 'm1', deepRecalled: true}});
  tell('md', {message: {messageId: 'not here'}});
  tell('zbu', {boardId: 'b2'});
  tell('zbu', {boardId: 'not here'});
  tell('bar', {board: {id: 'b2', isMember: false}}, {}, {userId: 'me'});

  const {active} = databaseManager;
  const [stored] = await active.get<Messages>(tableNames.Messages).query();
  const [board] = await active.get<Boards>(tableNames.Boards).query();
  await until(() => stored.state === 'recalled' && board.unreadCount === 1 && !board.isMember);
  expect(stored.deepRecalled).toBe(true);
  expect(escaped).not.toHaveBeenCalled();
  warned.mockRestore();
  process.off('unhandledRejection', escaped);
});
