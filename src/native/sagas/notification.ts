import {all, put} from 'redux-saga/effects';
import {takeLatest} from '@/store/effects';
import {notificationActionTypes as types, type notificationActions} from '@/store/actions/notification';
import type {Of} from '@/store/reducer';

/** Passes an event on as it came: readers tell a new event by its being another record. */
const passOn = (type: string) =>
  function* ({
    _params,
  }:
    | Of<typeof notificationActions.setNotification>
    | Of<typeof notificationActions.setLiveActionNotification>) {
    yield put({type, payload: _params});
  };

export function* NotificationSaga() {
  yield all([
    takeLatest(types.NOTIFICATION, passOn(types.NOTIFICATION_SUCCESSFUL)),
    takeLatest(types.NOTIFICATION_LIVE, passOn(types.NOTIFICATION_LIVE_SUCCESSFUL)),
  ]);
}
