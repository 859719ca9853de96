import {serverConfig} from '@/platform/serverConfig';
import {homeActions} from '@/store/actions/home';
import {store} from '@/store/store';
import {startServer, type RunningServer} from '@server/index';
import {DEMO} from '@server/organisation/seed';
import {signIn} from '../../../test/signIn';

let server: RunningServer;

beforeAll(async () => {
  server = await startServer({answers: false});
  serverConfig.appServer = server.url;
  const {organisation} = server.controls.world;
  const me = organisation.peopleOf(DEMO.emailId)[0].id;
  await signIn(me, organisation.issueToken(me).accessToken);
});
afterAll(() => server.close());

/** What the home state holds once the server has answered that many requests. */
async function after(answers: number, ...actions: {type: string}[]) {
  const {requests} = server.controls;
  const due = requests.length + answers;
  for (const action of actions) store.dispatch(action);
  while (requests.length < due) await new Promise(done => setTimeout(done, 10));
  await new Promise(done => setTimeout(done, 50));
  return store.getState().home;
}

test('keeps what the server says of the assistant, and a refusal changes nothing', async () => {
  const home = await after(
    4,
    homeActions.getJWTToken(),
    homeActions.getAppPermissions(),
    homeActions.getHelpThunderbolt(),
  );
  expect(home.jwt.customData).toBeDefined();
  expect(home.jwt.jwt.customData).toEqual(home.jwt.customData);
  expect(home.permissions.applicationControl).toBeDefined();
  expect(home.thunderBoltResp?.thunderboltRecents).toMatchObject({id: 'recents'});

  server.controls.fail({path: 'AppControlPermissions', status: 500});
  expect((await after(1, homeActions.getAppPermissions())).permissions).toBe(home.permissions);
});

test('looks up every link, side by side; one that fails calls nobody', async () => {
  const found: string[] = [];
  server.controls.fail({path: 'unfurl', status: 500, skip: 1});
  const links = ['one', 'refused', 'three'].map(name =>
    homeActions.getUnForURL({url: `${server.url}pages/${name}`}, () => found.push(name)),
  );
  await after(3, ...links);
  expect(found).toHaveLength(2);
});
