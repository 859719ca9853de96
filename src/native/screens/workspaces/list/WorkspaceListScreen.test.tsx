import {render, screen} from '@testing-library/react-native';
import {Provider} from 'react-redux';
import {BoardsDao} from '@/database/operations';
import {workspaceActionTypes} from '@/store/actions/workspaces';
import {store} from '@/store/store';
import {emptyDatabases} from '../../../../../test/databases';
import {signIn} from '../../../../../test/signIn';
import {WorkspaceListScreen} from './WorkspaceListScreen';

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useFocusEffect: jest.fn(),
}));

test('a starred document is listed, even if the user has created it', async () => {
  await emptyDatabases();
  await signIn('ada');
  await BoardsDao.updateBoard({
    id: 'd1',
    clientId: 'mine',
    creator: 'ada',
    type: 'document',
    name: 'My plan',
  });
  const modifiedLayout = [{title: 'starred', data: [{id: 'd1', type: 'document'}], groups: []}];
  store.dispatch({type: workspaceActionTypes.WS_LIST_LAYOUT, payload: {modifiedLayout, layout: {}}});
  render(
    <Provider store={store}>
      <WorkspaceListScreen />
    </Provider>,
  );
  await screen.findByText('My plan');
});
