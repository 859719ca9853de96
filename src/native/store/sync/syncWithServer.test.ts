import {databaseManager, tableNames, type Boards} from '@/database';
import {keyValue} from '@/platform/keyValue';
import {serverConfig} from '@/platform/serverConfig';
import {startServer, type RunningServer} from '@server/index';
import {DEMO} from '@server/organisation/seed';
import {emptyDatabases} from '../../../../test/databases';
import {signIn} from '../../../../test/signIn';
import {syncActions} from '../actions/sync';
import {endSession} from '../session';
import {store} from '../store';

const TIMES = ['BOARDS_LAST_MODIFIED', 'WS_LAST_MODIFIED', 'META_LAST_MODIFIED'];
const ISO = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/;

let server: RunningServer;
let me: string;
const organisation = () => server.controls.world.organisation;

const storedTimes = async () => (await keyValue.getMany(TIMES)).map(([, value]) => value ?? '');
const isCompleted = () => keyValue.get('IS_INITIAL_SYNC_COMPLETED');
const boards = () => databaseManager.active.get<Boards>(tableNames.Boards).query().fetch();
const board = async (id: string) => (await boards()).find(({_id}) => _id === id);

/** Runs a sync to its end: the last thing it does is to put the loader out or to store the times. */
async function run(action: {type: string}) {
  store.dispatch(action);
  await idle();
}
async function idle() {
  let quiet = 0;
  for (let waited = 0; quiet < 15; waited++) {
    if (waited > 500) throw new Error('The sync does not end');
    const {length} = server.controls.requests;
    await new Promise(done => setTimeout(done, 10));
    quiet = length === server.controls.requests.length ? quiet + 1 : 0;
  }
}

beforeAll(async () => {
  server = await startServer({answers: false});
  serverConfig.appServer = server.url;
});
afterAll(() => server.close());
beforeEach(async () => {
  server.controls.reset();
  me = organisation().peopleOf(DEMO.emailId)[0].id;
  await signIn(me, organisation().issueToken(me).accessToken);
});
afterEach(async () => {
  endSession();
  await emptyDatabases();
  await keyValue.setMany([...TIMES, 'IS_INITIAL_SYNC_COMPLETED'].map(key => [key, '']));
});

test('the first sync that fails half-way leaves nothing half done, and is done again', async () => {
  server.controls.fail({path: '/ws/all', status: 500, delayMs: 100});
  store.dispatch(syncActions.startInitialSync());
  await new Promise(done => setTimeout(done, 50));
  expect(store.getState().native.loaders.INITIAL_SYNC).toBe(true);
  await idle();
  expect(store.getState()).toMatchObject({
    sync: {syncCompleted: false},
    native: {loaders: {INITIAL_SYNC: false}},
  });
  expect([await isCompleted(), ...(await storedTimes())]).toEqual(['false', '', '', '']);
  expect(await boards()).toEqual([]);

  await run(syncActions.startInitialSync());
  expect(store.getState()).toMatchObject({
    sync: {syncCompleted: true},
    native: {loaders: {INITIAL_SYNC: false}},
  });
  expect(await isCompleted()).toBe('true');
  for (const time of await storedTimes()) expect(time).toMatch(ISO);
  expect((await boards()).length).toBeGreaterThan(5);
});

test('a later sync that failed asks again for all that it missed', async () => {
  await run(syncActions.startInitialSync());
  const before = await storedTimes();
  const [changed, newer] = (await boards()).filter(({type}) => type === 'discussion');

  const rename = ({_id}: Boards, name: string) => {
    const stored = organisation().boards.get(_id)!;
    stored.name = name;
    stored.changedAt = organisation().now();
    return stored.changedAt;
  };
  rename(changed, 'Changed while away');
  // An event brings a newer board just before the sync fails.
  const laMod = rename(newer, 'Told by an event');
  await databaseManager.active.write(() =>
    newer.update(record => Object.assign(record, {laMod, name: 'Told by an event'})),
  );
  server.controls.fail({path: '/ws_boards', status: 500});
  await run(syncActions.startLaterSync({shouldSendUpdate: false}));
  expect(await storedTimes()).toEqual(before);

  await run(syncActions.startLaterSync({shouldSendUpdate: false}));
  expect((await board(changed._id))?.name).toBe('Changed while away');
  expect((await storedTimes())[0] > before[0]).toBe(true);
});

test('a later sync removes what is gone, and tells screens only when asked to', async () => {
  await run(syncActions.startInitialSync());
  const room = (await boards()).find(({type}) => type === 'discussion')!;
  const removed = organisation().boards.get(room._id)!;
  organisation().boards.delete(room._id);
  organisation().removed.push({
    boardId: room._id,
    userIds: [...removed.members.keys()],
    at: organisation().now(),
  });
  store.dispatch({type: 'INITIAL_SYNC_LOADED', payload: false});

  await run(syncActions.startLaterSync({shouldSendUpdate: false}));
  expect(await board(room._id)).toBeUndefined();
  expect(store.getState().sync.syncCompleted).toBe(false);
  expect(store.getState().native.messageBoards.boards).toContainEqual(
    expect.objectContaining({id: room._id, status: 'deleted'}),
  );

  await run(syncActions.startLaterSync({shouldSendUpdate: true}));
  expect(store.getState().sync.syncCompleted).toBe(true);
});

test('a slow answer for someone who signed out fills nobody else’s copy', async () => {
  server.controls.fail({path: '/ws_boards', delayMs: 200});
  store.dispatch(syncActions.startInitialSync());
  await new Promise(done => setTimeout(done, 50));
  endSession();
  await signIn('somebody-else');
  await idle();
  await new Promise(done => setTimeout(done, 200));
  expect(await boards()).toEqual([]);
  expect(store.getState().sync).toEqual({});
});
