import {call, put, select} from 'redux-saga/effects';
import {
  addToOfflineQueue,
  isOfflineAction,
  offlineActionTypes,
  removeFromOfflineQueue,
} from './actions/offline';
import {invokeAPICall, type ApiCall} from './api';
import {takeLatest} from './effects';
import type {AppAction} from './reducer';
import type {RootState} from './rootReducer';
import type {QueuedAction} from './slices/offline';

/**
 * Sends a request for the action that is being handled. While the app is offline it keeps the action
 * instead, to be put again later, and the handler goes on without a response.
 */
export function* offlineApiCall(
  action: AppAction,
  {callOnDemand, ...request}: ApiCall & {callOnDemand?: boolean},
): Generator<any, any, any> {
  const isOffline: boolean = yield select((state: RootState) => state.offline.isOffline);
  if (isOffline) return yield put(addToOfflineQueue(action, callOnDemand));
  return yield call(invokeAPICall, request);
}

function* replay({payload: isOffline}: ReturnType<typeof isOfflineAction>): Generator<any, void, any> {
  if (isOffline) return;
  const queued: QueuedAction[] = yield select((state: RootState) => state.offline.actionQueue);
  for (const {offlineId, action} of queued) {
    try {
      yield put(action);
      yield put(removeFromOfflineQueue(offlineId));
    } catch {
      // The next one may do better.
    }
  }
}

export function* offlineSaga() {
  yield takeLatest(offlineActionTypes.IS_OFFLINE, replay);
}
