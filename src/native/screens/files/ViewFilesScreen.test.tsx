import {act, fireEvent, render, screen, waitFor} from '@testing-library/react-native';
import {format} from 'date-fns';
import {Provider} from 'react-redux';
import type {BoardFile} from '@/lib/boardFiles';
import {isReadyRef, navigationRef} from '@/lib/navigationService';
import {platformToast} from '@/platform/toast';
import {threadActions, threadListActionTypes as types} from '@/store/actions/threadList';
import {store} from '@/store/store';
import {openApp, until, type TestApp} from '../../../../test/app';
import {FilesSearchFilterScreen} from './FilesSearchFilterScreen';
import {emptyForm} from './filesFilter';
import {ViewFilesScreen} from './ViewFilesScreen';

jest.mock('@/platform/files', () => require('../../../../test/files'));
const mockSaved: string[] = [];
jest.mock('@/platform/destination', () => ({
  chooseDestination: async () => ({
    name: 'Documents',
    add: async (_path: string, filename: string) => void mockSaved.push(filename),
  }),
}));
jest.mock('@/platform/keyboard', () => require('@/platform/keyboard.web'));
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

test('all selected files go to the place chosen, under their names, and one text tells truly how it went', async () => {
  const toast = jest.spyOn(platformToast, 'showWithGravity').mockImplementation(() => {});
  const told = () => toast.mock.calls.map(([text]) => text);
  open();
  fireEvent(await screen.findByRole('button', {name: PICTURE}), 'longPress');
  for (const name of [PICTURE, 'release-test-plan.pdf'])
    fireEvent.press(screen.getByRole('checkbox', {name}));
  const download = async (outcome: string) => {
    toast.mockClear();
    const button = await screen.findByRole('button', {name: 'Download'});
    fireEvent.press(button);
    fireEvent.press(button); // nothing comes twice
    screen.getByLabelText('Downloading');
    await waitFor(() => expect(told()).toEqual([outcome]));
  };
  app.server.controls.fail({path: '/signedMediaURL', status: 500});
  await download('1 of 2 files could not be downloaded.');
  expect(mockSaved.splice(0)).toHaveLength(1);
  await download('Saved in Documents');
  expect(mockSaved).toEqual([PICTURE, 'release-test-plan.pdf']);
});

test('from "Apply" on only what the filter finds is shown, however long that takes, also after a failure', async () => {
  const navigate = jest.fn();
  navigationRef.current = {navigate} as any;
  isReadyRef.current = true;
  open();
  await screen.findByRole('button', {name: PICTURE});
  fireEvent.press(screen.getByRole('button', {name: 'Search'}));
  fireEvent.press(screen.getByRole('button', {name: 'Filter'}));
  app.server.controls.fail({path: '/files', status: 500, delayMs: 100});
  act(() => {
    navigate.mock.lastCall![1].onFilterSelect({...emptyForm, defaultType: 'Attachment'});
    store.dispatch(threadActions.getBoardFiles({boardId: threadId}, {type: 'attachment'}));
  });
  expect(screen.queryByRole('button', {name: PICTURE})).toBeNull();
  fireEvent.press(await screen.findByRole('button', {name: 'Try again'}));
  await screen.findByRole('button', {name: 'release-test-plan.pdf'});
  expect(screen.queryByRole('button', {name: PICTURE})).toBeNull();
  fireEvent.press(screen.getByRole('button', {name: 'Back'}));
  await screen.findByRole('button', {name: PICTURE});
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

test('on iOS, whose pickers always show a day, the days shown are the days filtered by', async () => {
  navigationRef.current = {goBack() {}} as any;
  const onFilterSelect = jest.fn();
  const props = {navigation: {}, route: {params: {boardId: threadId, onFilterSelect}}} as any;
  render(
    <Provider store={store}>
      <FilesSearchFilterScreen {...props} />
    </Provider>,
  );
  fireEvent.press(screen.getByRole('button', {name: 'Select after & before date'}));
  fireEvent.press(screen.getByRole('button', {name: 'Apply'}));
  const shown = ['After date', 'Before date'].map(label =>
    format(screen.getByLabelText(label).props.date, 'dd/MM/yyyy'),
  );
  const [{afterdate, beforeDate}] = onFilterSelect.mock.lastCall;
  expect([afterdate, beforeDate]).toEqual(shown);
});
