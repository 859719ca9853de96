import {all, put} from 'redux-saga/effects';
import {starredMessageActionTypes as types} from '@/store/actions/starredMessage';
import {takeLatest} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {BOARDS} from './boardChanges';
import {USER, attempt, keepAnswer, server, tellRefusal, type Task} from './steps';

/** The list of starred chats alone; a chat is starred by the tasks of './chats'. */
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
