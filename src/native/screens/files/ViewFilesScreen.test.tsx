import {act, fireEvent, render, screen} from '@testing-library/react-native';
import {Provider} from 'react-redux';
import type {BoardFile} from '@/lib/boardFiles';
import {threadActions, threadListActionTypes as types} from '@/store/actions/threadList';
import {store} from '@/store/store';
import {openApp, until, type TestApp} from '../../../../test/app';
import {ViewFilesScreen} from './ViewFilesScreen';

jest.mock('@/platform/files', () => require('../../../../test/files'));
jest.mock('@/platform/permissions', () => ({requestPermissions: jest.fn()}));

let app: TestApp;
let threadId: string;

beforeAll(async () => {
  app = await openApp();
  threadId = [...app.server.controls.world.organisation.boards.values()].find(
    ({name}) => name === 'Launch crew',
  )!.id;
});
afterAll(() => app.close());
afterEach(() => app.server.controls.recover());

function open() {
  const props = {navigation: {}, route: {params: {threadId}}} as any;
  render(
    <Provider store={store}>
      <ViewFilesScreen {...props} />
    </Provider>,
  );
}
const requests = () => app.server.controls.requests.filter(({path}) => path.endsWith('/files'));
const PICTURE = 'cold-start.png';

test('the files show after a failure and another try', async () => {
  app.server.controls.fail({path: '/files', status: 500});
  open();
  fireEvent.press(await screen.findByRole('button', {name: 'Try again'}));
  await screen.findByRole('button', {name: PICTURE});
});

test('a file that is selected already is ticked once more after the list was replaced, and counts once', async () => {
  open();
  const picture = await screen.findByRole('button', {name: PICTURE});
  fireEvent(picture, 'longPress');
  fireEvent.press(screen.getByRole('checkbox', {name: PICTURE}));
  const filter = {size: {min: 0, max: 1024}, type: 'image'};
  store.dispatch(threadActions.getBoardFiles({boardId: threadId}, filter));
  await act(() => until(() => !screen.queryByRole('checkbox', {name: 'release-test-plan.pdf'})));
  expect(screen.getByRole('checkbox', {name: PICTURE})).not.toBeChecked();
  fireEvent.press(screen.getByRole('checkbox', {name: PICTURE}));
  expect(screen.getByRole('checkbox', {name: PICTURE})).toBeChecked();
  screen.getByText('1 Selected');
  fireEvent.press(screen.getByRole('checkbox', {name: PICTURE}));
  expect(screen.queryByText(/Selected/)).toBeNull();
});

test.each<[string, object, boolean]>([
  ['there is more', {moreAvailable: true, nextPageToken: '2'}, true],
  ['the token is missing', {moreAvailable: true, nextPageToken: ''}, false],
  ['nobody says that there is more', {moreAvailable: 'true', nextPageToken: '2'}, false],
])('at the end, when %s', async (_, page, isAsked) => {
  open();
  await screen.findByRole('button', {name: PICTURE});
  const file: BoardFile = {id: 'f', resourceId: 'm', boardId: threadId, fileType: 'image', fileName: 'f.png'};
  act(() => {
    // The second one stands for what a later page repeats.
    store.dispatch({
      type: types.GetBoardFiles_SUCCESSFUL,
      payload: {files: [file, file], reset: true, ...page},
    });
  });
  expect(screen.getAllByRole('button', {name: 'f.png'})).toHaveLength(1);
  const before = requests().length;
  fireEvent(screen.getByRole('button', {name: 'f.png'}), 'endReached');
  await act(() => new Promise(resolve => setTimeout(resolve, 100)));
  expect(requests().length - before).toBe(isAsked ? 1 : 0);
});
