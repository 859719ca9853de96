import {AppState} from 'react-native';
import * as Notifications from 'expo-notifications';
import * as TaskManager from 'expo-task-manager';
// Imported by its relative path, because in tests the alias "@/platform/…" leads to the browser's version.
import {
  followPush,
  giveUpPush,
  handlePush,
  renewPush,
  showNotification,
  takeEarlierTap,
  type LocalNotification,
} from './pushNotifications';

jest.mock('./flags', () => ({isAndroid: true, isIOS: false}));
/** Whether notifications are allowed in the phone's settings. */
let mockIsAllowed = false;
let mockTellToken: (token: {data: string}) => void;
const mockSetNotification = jest.fn(async (_notification: object) => {});
jest.mock('expo', () => ({
  requireOptionalNativeModule: () => ({setNotification: (shown: object) => mockSetNotification(shown)}),
}));
jest.mock('expo-task-manager', () => ({defineTask: jest.fn()}));
jest.mock('expo-notifications', () => ({
  DEFAULT_ACTION_IDENTIFIER: 'tap',
  setNotificationHandler() {},
  addPushTokenListener(listener: typeof mockTellToken) {
    mockTellToken = listener;
    return {remove() {}};
  },
  addNotificationResponseReceivedListener: jest.fn(() => ({remove() {}})),
  requestPermissionsAsync: async () => ({granted: false}),
  getPermissionsAsync: async () => ({granted: mockIsAllowed}),
  // As on both systems, the listener gets the token each time, even if it's the same.
  getDevicePushTokenAsync: jest.fn(async () => mockTellToken({data: 'this phone'})),
  registerTaskAsync: async () => null,
  unregisterForNotificationsAsync: async () => {},
  dismissNotificationAsync: jest.fn(async () => {}),
  getLastNotificationResponse: jest.fn(),
  clearLastNotificationResponse() {},
}));

const sent = {content: '{"title":"Mira"}', customdata: '{"t":"m"}'};
const response = (content: object, more: object = {}, trigger: object | null = null) => ({
  actionIdentifier: 'tap',
  ...more,
  notification: {date: Math.random(), request: {identifier: 'crew', content, trigger}},
});

test('the Android module gets all fields as strings, and lists as JSON', async () => {
  const notification = {
    id: 34,
    number: 10,
    actions: ['ReplyInput'],
    userInfo: sent,
    nfbid: 'crew',
    title: 'Mira',
  };
  await showNotification(notification as unknown as LocalNotification);
  expect(mockSetNotification).toHaveBeenCalledWith({
    ...notification,
    id: '34',
    number: '10',
    actions: '["ReplyInput"]',
    userInfo: JSON.stringify(sent),
  });
});

test('a tap or reply is reported once, with the data of its push message', async () => {
  const received: unknown[] = [];
  followPush(
    () => {},
    message => received.push(message),
  );
  handlePush(async message => void received.push(message));
  const [[listen]] = jest.mocked(Notifications.addNotificationResponseReceivedListener).mock.calls;
  const [[, runTask]] = jest.mocked(TaskManager.defineTask).mock.calls;
  const inBackground = (data: object) => runTask({data} as any);

  const reply = response(
    {dataString: JSON.stringify(sent)},
    {actionIdentifier: 'ReplyInput', userText: 'Yes'},
  );
  await inBackground(reply);
  listen(reply as any);
  expect(received.splice(0)).toMatchObject([
    {userInteraction: true, action: 'ReplyInput', reply_text: 'Yes', data: sent},
  ]);
  expect(Notifications.dismissNotificationAsync).toHaveBeenCalledWith('crew');

  // Android keeps the notification visible, so that the user can write other replies in it.
  const {now} = Date;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + 5000);
  for (const userText of ['At five', 'Yes']) {
    await inBackground({...reply, userText});
    listen({...reply, userText} as any);
    expect(received.splice(0)).toMatchObject([{action: 'ReplyInput', reply_text: userText, data: sent}]);
  }
  clock.mockRestore();

  listen(response({data: null}, {}, {type: 'push', payload: sent}) as any);
  await inBackground({notification: null, data: {...sent, dataString: null}, aps: {category: 'ZV_URL'}});
  const {currentState} = AppState;
  AppState.currentState = 'background';
  await inBackground({notification: {title: 'Shown by the system'}, data: sent});
  AppState.currentState = currentState;
  expect(received).toEqual([
    {userInteraction: true, data: sent},
    {userInteraction: false, data: {...sent, aps: {category: 'ZV_URL'}}},
  ]);
});

describe('the push token', () => {
  const onToken = jest.fn();
  let stop: () => void;
  let comeBack: () => Promise<void>;
  beforeEach(() => {
    jest.useFakeTimers();
    onToken.mockClear();
    const follow = jest.spyOn(AppState, 'addEventListener').mockClear();
    stop = followPush(onToken, () => {});
    comeBack = async () => {
      follow.mock.calls.forEach(([, tell]) => tell('active'));
      await jest.advanceTimersByTimeAsync(0);
    };
  });
  afterEach(() => {
    stop();
    jest.useRealTimers();
  });

  test('is requested as soon as the user allows notifications in the settings', async () => {
    mockIsAllowed = false;
    await comeBack();
    expect(onToken).not.toHaveBeenCalled();
    mockIsAllowed = true;
    await comeBack();
    await comeBack();
    expect(onToken.mock.calls).toEqual([['this phone']]);
  });

  test('is requested until the push service can be reached, but not during a sign-out', async () => {
    mockIsAllowed = true;
    const request = jest.mocked(Notifications.getDevicePushTokenAsync);
    request.mockRejectedValueOnce(new Error('SERVICE_NOT_AVAILABLE'));
    await comeBack();
    expect(onToken).not.toHaveBeenCalled();
    await jest.advanceTimersByTimeAsync(60_000);
    expect(onToken.mock.calls).toEqual([['this phone']]);

    await giveUpPush();
    await comeBack();
    expect(onToken).toHaveBeenCalledTimes(1);
    await renewPush(); // the server has refused the sign-out
    expect(onToken).toHaveBeenCalledTimes(2);
  });
});

test('a tap that started the app is returned, but not a reply that was already handled', () => {
  const last = jest.mocked(Notifications.getLastNotificationResponse);
  last.mockReturnValue(response({data: sent}) as any);
  expect(takeEarlierTap()).toEqual(sent);
  last.mockReturnValue(response({data: sent}, {actionIdentifier: 'ReplyInput', userText: 'Yes'}) as any);
  expect(takeEarlierTap()).toBeUndefined();
});
