import {AccountManager, databaseManager} from '@/database';
import {serverConfig} from '@/platform/serverConfig';
import {loginActionTypes as types} from '@/store/actions/login';
import {store} from '@/store/store';
import {startServer, type RunningServer} from '@server/index';
import {DEMO} from '@server/organisation/seed';
import {emptyDatabases} from '../../../test/databases';
import {signIn} from '../../../test/signIn';

let server: RunningServer;
beforeAll(async () => {
  server = await startServer();
  serverConfig.appServer = server.url;
});
afterAll(() => server.close());
beforeEach(async () => {
  server.controls.reset();
  await emptyDatabases();
});

const {controls} = {get controls() { return server.controls; }};

/** Dispatches a request and waits for the state that its answer changes. */
function change(action: {type: string; [field: string]: unknown}) {
  const before = store.getState();
  return new Promise<ReturnType<typeof store.getState>>(resolve => {
    const stop = store.subscribe(() => {
      const now = store.getState();
      if (now.auth === before.auth && now.login === before.login && now.createMessage === before.createMessage) return;
      stop();
      resolve(now);
    });
    store.dispatch(action);
  });
}
const answer = (type: string, payload?: unknown) =>
  new Promise<{status: boolean; data: any}>(callback => store.dispatch({type, payload, callback}));

const password = (username: string, word = DEMO.password) => ({
  type: types.PWD_LOGIN,
  payload: {password: word, client_id: 'x', client_secret: 'y', scope: 'friends', grant_type: 'password', username},
});
const ids = async (table: string) => (await databaseManager.users.get(table).query().fetch()).map(({id}) => id);
