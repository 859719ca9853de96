import {vantuActions} from '@/store/actions/notifications';
import {store} from '@/store/store';
import {openSyncedApp, trackedCallback, until, type TestApp} from '../../../test/app';

let app: TestApp;
beforeAll(async () => {
  app = await openSyncedApp();
});
afterAll(() => app.close());

const {dispatch, getState} = store;
const notifications = () => getState().vantuNotifications;

test('notifications are listed, counted and marked as read', async () => {
  dispatch(vantuActions.getNotificationsCount());
  dispatch(vantuActions.getVantuNotifications({params: '?limit=2'}));
  const {notifications: page = []} = await until(
    () => notifications().vantuNotif.notifications && notifications().vantuNotif,
  );
  expect(page).toHaveLength(2);
  expect(await until(() => notifications().nBell)).toBeGreaterThan(0);

  const read = trackedCallback();
  dispatch(vantuActions.readNotification({readTill: page[0]._id}, read.callback));
  expect(await read.args).toEqual([true]);
});
