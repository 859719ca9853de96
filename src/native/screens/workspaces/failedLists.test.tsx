import {fireEvent, render, screen, waitFor} from '@testing-library/react-native';
import type {ComponentType} from 'react';
import {Provider} from 'react-redux';
import {workspaceActions} from '@/store/actions/workspaces';
import {store} from '@/store/store';
import {openApp, type TestApp} from '../../../../test/app';
import {JoinWorkspacesScreen} from './join/JoinWorkspacesScreen';
import {ManageWorkspaceMembersScreen} from './manage/ManageWorkspaceMembersScreen';
import {WorkspaceMembersScreen} from './manage/WorkspaceMembersScreen';

const wsId = 'acc-northwind';
let app: TestApp;
beforeAll(async () => {
  app = await openApp();
});
afterAll(() => app.close());

test.each<[what: string, Screen: ComponentType<any>, params: object, path: RegExp, empty: RegExp]>([
  ['workspaces', JoinWorkspacesScreen, {}, /\/ws\/$/, /You have been invited/],
  ['members', ManageWorkspaceMembersScreen, {ws: {id: wsId}}, /\/members\/$/, /All \(/],
  ['members', WorkspaceMembersScreen, {wsId}, /\/members\/$/, /No members found/],
])("the list of %s shows an error if it can't be loaded", async (what, Screen, params, path, empty) => {
  app.server.controls.fail({path, status: 500, times: -1});
  store.dispatch({type: 'ACTIVE_WS_MEMBERS', wsId});
  store.dispatch(workspaceActions.getAllWSMembers(wsId));
  render(
    <Provider store={store}>
      <Screen navigation={{addListener: () => () => {}, isFocused: () => true}} route={{params}} />
    </Provider>,
  );
  await waitFor(() => screen.getByText(`The ${what} could not be loaded.`), {timeout: 10_000});
  expect(screen.queryByText(empty)).toBeNull();

  app.server.controls.recover();
  fireEvent.press(screen.getByRole('button', {name: 'Try again'}));
  await waitFor(() => expect(screen.queryByText('Try again')).not.toBeOnTheScreen());
  await waitFor(() => screen.getAllByText(/Mira|Design|Product/), {timeout: 10_000});
});
