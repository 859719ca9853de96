import {all, call, put} from 'redux-saga/effects';
import {type knowledgeActions, knowledgeActionTypes as types} from '@/store/actions/knowledge';
import {takeLatest} from '@/store/effects';
import type {Of} from '@/store/reducer';
import {BOARDS} from './boardChanges';
import {attempt, keepAnswer, server, showRefusal, type Task} from './steps';

function* getDocuments(): Task {
  const {data} = yield server.get(`${BOARDS}?type=document`);
  yield put({type: types.UPDATE_KNOWLEDGE, payload: data.boards});
}
function* getComments({_params: boardId}: Of<typeof knowledgeActions.getComments>): Task {
  const {data} = yield server.get(`${BOARDS}/${boardId}/posts`);
  yield put({type: types.GET_DOC_COMMENTS_SUCCESSFUL, payload: {...data, boardId}});
}
const getReplies = keepAnswer(
  types.GET_DOC_REPLY_SUCCESSFUL,
  ({_params}: Of<typeof knowledgeActions.getReplies>) =>
    server.get(`${BOARDS}/${_params.boardId}/posts/${_params.postId}/comments`),
);
/** A screen may wait for them. */
function* getRepliesOrTell(action: Of<typeof knowledgeActions.getReplies>): Task {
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
