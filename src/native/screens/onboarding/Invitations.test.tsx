import {fireEvent, render, screen} from '@testing-library/react-native';
import {startServer, type RunningServer} from '@server/index';
import {Provider} from 'react-redux';
import {showAlert} from '@/platform/alert';
import {serverConfig} from '@/platform/serverConfig';
import {store} from '@/store/store';
import {emptyDatabases} from '../../../../test/databases';
import {until} from '../../../../test/until';
import {InvitationSection} from './Invitations';

jest.mock('@/platform/alert', () => ({showAlert: jest.fn()}));

let server: RunningServer;
beforeAll(async () => {
  server = await startServer();
  serverConfig.appServer = server.url;
  await emptyDatabases();
});
afterAll(() => server.close());

test('a second tap opens the team if the response to the first was lost, and an error is shown once', async () => {
  const {organisation} = server.controls.world;
  const [invited, closed] = ['acc-orchard', 'acc-harbour'].map(id => organisation.accounts.get(id)!);
  invited.invited.add('demo@example.com');
  const onRefused = jest.fn();
  await render(
    <InvitationSection
      accounts={[invited, closed].map(({id, name}) => ({accountId: id, name}))}
      session={organisation.openSession('demo@example.com')}
      onRefused={onRefused}
    />,
    {wrapper: ({children}) => <Provider store={store}>{children}</Provider>},
  );
  const accept = async ({name}: typeof invited) =>
    fireEvent.press(await screen.findByLabelText(`Accept ${name}`));

  server.controls.fail({path: 'accept', drop: 'after'});
  await accept(invited);
  await until(() => store.getState().common.toastMessage);
  await accept(closed);
  await until(() => onRefused.mock.calls.length);
  await accept(invited);
  await until(() => store.getState().auth.authorization?.accountId === 'acc-orchard');
  expect(jest.mocked(showAlert).mock.calls).toEqual([['This invitation is no longer open.']]);
});
