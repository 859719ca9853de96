import {all, put} from 'redux-saga/effects';
import {groupIconActionTypes} from '@/store/actions/groupIcon';
import {starredMessageActionTypes as types} from '@/store/actions/starredMessage';
import {takeLatest} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {BOARDS} from './boardChanges';
import {USER, attempt, keepAnswer, server, tell, tellRefusal, type Task} from './steps';

const getStarred = keepAnswer(types.STARRED_MESSAGE_LIST_SUCCESSFUL, ({_params: {offset, limit}}) =>
  server.get(`${BOARDS}?type=chat&star=true&offset=${offset}&limit=${limit}`),
);

function* changeParticipants(action: AppAction): Task {
  yield server.post(`${USER}/threads/${action._params.threadId}/participants`, action.payload);
  yield put({type: types.DELETE_USER_FROM_STARRED_GROUP_SUCCESSFUL, payload: action});
}

export function* starredMessageSaga(): Task {
  yield all([
    takeLatest(
      types.GET_STARRED_MESSAGE,
      attempt(getStarred, tellRefusal(types.STARRED_MESSAGE_LIST_FAILURE)),
    ),
    takeLatest(
      types.DELETE_USER_FROM_STARRED_GROUP,
      attempt(changeParticipants, tellRefusal(types.DELETE_USER_FROM_STARRED_GROUP_FAILURE)),
    ),
  ]);
}

const setIcon = keepAnswer(
  groupIconActionTypes.GROUP_ICON_UPDATE_SUCCESSFUL,
  ({_params: {threadId}, payload}) => server.put(`${USER}/threads/${threadId}/settings`, payload),
);

export function* groupIconUpdateSaga(): Task {
  const {GROUP_ICON_UPDATE, GROUP_ICON_UPDATE_FAILURE} = groupIconActionTypes;
  yield takeLatest(GROUP_ICON_UPDATE, attempt(setIcon, tell(GROUP_ICON_UPDATE_FAILURE)));
}
