import {all, call, put} from 'redux-saga/effects';
import {knowledgeActionTypes as types} from '@/store/actions/knowledge';
import {takeLatest} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {BOARDS} from './boardChanges';
import {attempt, keepAnswer, server, showRefusal, type Task} from './steps';

const COMMENTS = ({_params: {boardId, postId}}: AppAction) => `${BOARDS}/${boardId}/posts/${postId}/comments`;

function* getDocuments(): Task {
  const {data} = yield server.get(`${BOARDS}?type=document`);
  yield put({type: types.UPDATE_KNOWLEDGE, payload: data.boards});
}
function* getComments({_params: boardId}: AppAction): Task {
  const {data} = yield server.get(`${BOARDS}/${boardId}/posts`);
  yield put({type: types.GET_DOC_COMMENTS_SUCCESSFUL, payload: {...data, boardId}});
}
const getReplies = keepAnswer(types.GET_DOC_REPLY_SUCCESSFUL, action => server.get(COMMENTS(action)));
/** A screen may wait for them. */
function* getRepliesOrTell(action: AppAction): Task {
  yield* attempt(getReplies, function* () {
    if (action.onFailure) yield call(action.onFailure);
  })(action);
}

export function* knowledgeSaga(): Task {
  yield all([
    takeLatest(types.GET_KNOWLEDGE_LIST, attempt(getDocuments, showRefusal)),
    takeLatest(types.GET_DOC_COMMENTS, attempt(getComments)),
    takeLatest(types.GET_DOC_COMMENT_REPLY, getRepliesOrTell),
  ]);
}
