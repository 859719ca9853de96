import {createRef} from 'react';
import {act, fireEvent, render, screen} from '@testing-library/react-native';
import {Provider} from 'react-redux';
import {ResourceState, type Boards} from '@/database';
import {BoardsDao} from '@/database/operations';
import {showAlert} from '@/platform/alert';
import {store} from '@/store/store';
import {openSyncedApp, until, type TestApp} from '../../../../test/app';
import {newChat} from '../../../../test/chats';
import {chatOptions} from './chatOptions';
import {ChatOptionsSheet, type ChatOptionsRef} from './ChatOptionsSheet';

jest.mock('@/platform/alert', () => ({showAlert: jest.fn()}));

let app: TestApp;
let group: Boards;
const host = {
  gotoMessage: jest.fn(),
  gotoLatestMessage: jest.fn(),
  composeBarDiscardAlert: jest.fn(async () => {}),
  clearComposebar: jest.fn(),
  startSelection: jest.fn(),
  setLoading: jest.fn(),
  giveUpReply: jest.fn(),
};

beforeAll(async () => {
  app = await openSyncedApp();
  group = await newChat(app, 'u-mira', 'u-yuki');
});
afterAll(() => app.close());
beforeEach(() => jest.clearAllMocks());
afterEach(() => app.server.controls.recover());

function show() {
  const sheet = createRef<ChatOptionsRef>();
  const draw = () => (
    <Provider store={store}>
      <ChatOptionsSheet ref={sheet} board={group} isParticipantFound={group.isMember} {...host} />
    </Provider>
  );
  const view = render(draw());
  return {
    update: () => view.rerender(draw()),
    choose(option: string) {
      act(() => sheet.current?.openBottomDrawer());
      fireEvent.press(screen.getByText(option));
      expect(screen.queryByText('View Files')).toBeNull();
    },
  };
}
const answerAlert = (answer: string) => {
  const buttons = jest.mocked(showAlert).mock.lastCall?.[2];
  act(() => buttons?.find(({text}) => text === answer)?.onPress?.());
};
const onServer = () => app.server.controls.world.organisation.boards.get(group._id)!;

test('the user can star and mute a chat, and then undo it', async () => {
  const {choose} = show();
  choose('Star');
  await until(() => group.star);
  choose('Unstar');
  await until(() => !group.star);

  choose('Mute');
  const before = Date.now();
  fireEvent.press(screen.getByText('1 day'));
  const till = await until(() => group.notifications?.mute?.till);
  expect((till - before) / 3600_000).toBeCloseTo(24, 1);
  choose('Unmute');
  await until(() => (group.notifications?.mute?.till ?? 0) <= Date.now());
});

test('the user can mark a chat as read and unread', async () => {
  const {choose} = show();
  const mira = await app.as('mira');
  const components = [{componentId: 'c', componentType: 'text', componentBody: 'Who comes?'}];
  await mira.post(`api/1.1/zv/boards/${group._id}/messages`, {clientId: 'question', components});
  const {body} = await (await app.as('demo')).get(`api/1.1/zv/boards/${group._id}`);
  await BoardsDao.updateBoardForGet(body);
  await until(() => group.unreadCount === 1);
  choose('Mark As Read');
  await until(() => group.unreadCount === 0);
  choose('Mark As Unread');
  await until(() => group.unreadCount === 1);
});

test.each([
  ['responds', {}],
  ['refuses the request', {status: 403}],
  ['closes the connection', {drop: 'before' as const}],
])('clearing the history shows a loader until the server %s', async (_, failure) => {
  const {choose} = show();
  app.server.controls.fail({path: '/history', delayMs: 30, ...failure});
  choose('Clear Chat History');
  answerAlert('No');
  expect(host.setLoading).not.toHaveBeenCalled();
  answerAlert('Yes');
  expect(host.setLoading.mock.calls).toEqual([[true]]);
  await until(() => host.setLoading.mock.calls.length === 2);
  expect(host.setLoading).toHaveBeenLastCalledWith(false);
});

test('the user can select messages only after discarding the typed text', async () => {
  const {choose} = show();
  host.composeBarDiscardAlert.mockRejectedValueOnce(undefined);
  choose('Select Messages');
  await act(async () => {});
  expect(host.startSelection).not.toHaveBeenCalled();
  choose('Select Messages');
  await act(async () => {});
  expect(host.startSelection).toHaveBeenCalledTimes(1);
});

test('the user can leave a group after confirming, and then delete it', async () => {
  const {choose, update} = show();
  choose('Leave');
  screen.getByText('Do you really want to leave the chat “Lunch”?');
  fireEvent.press(screen.getByText('Cancel'));
  expect(onServer().members.has('u-demo')).toBe(true);
  choose('Leave');
  fireEvent.press(screen.getByText('Yes, Leave Chat'));
  expect(host.setLoading.mock.calls).toEqual([[true]]);
  await until(() => host.setLoading.mock.calls.length === 2);
  expect(host.setLoading).toHaveBeenLastCalledWith(false);
  expect(group.isMember).toBe(false);
  expect(onServer().members.has('u-demo')).toBe(false);

  update();
  const {_id} = group;
  choose('Delete');
  const question = 'Do you really want to delete the chat “Lunch”?';
  expect(showAlert).toHaveBeenLastCalledWith('Alert', question, expect.anything(), expect.anything());
  answerAlert('Delete');
  await until(async () => !(await BoardsDao.isBoardAvailable(_id)));
});

test('a group that the server does not know yet can be deleted, but not left', () => {
  const ids = chatOptions({type: 'groupChat', boardState: ResourceState.DRAFT}, true).map(({id}) => id);
  expect(ids).toContain('delete_conversation');
  expect(ids).not.toContain('leaveConversation');
});
