import {all, call, put} from 'redux-saga/effects';
import {BoardsDao} from '@/database/operations';
import {actionTypeGroups} from '@/lib/actionTypes';
import {type messageBoardsActions, messageBoardsActionTypes as types} from '@/store/actions/messageBoards';
import {takeLatest} from '@/store/effects';
import type {Of} from '@/store/reducer';
import {attempt, type Task} from './steps';

const {MARK_MSGS_READ, MARK_POSTS_READ, CREATE_NEW_BOARD} = actionTypeGroups;

function* updateMessageBoard({payload}: Of<typeof messageBoardsActions.updateMessageBoard>): Task {
  yield call(BoardsDao.updateBoard, payload);
  yield put({type: types.UPDATE_WORKSPACE}); // the workspaces' list may name the board
}

// Read marks that the user made on another device

function* markMessagesRead({params}: Of<typeof messageBoardsActions.markMessagesAsRead>): Task {
  if (!params.boardId || !params.lastMsgReadId) return;
  yield call(BoardsDao.doMarkMessagesAsRead, params);
}
function* markPostsRead({params}: Of<typeof messageBoardsActions.markPostsAsRead>): Task {
  if (!params.boardId || !params.lastReadPostId) return;
  yield call(BoardsDao.doMarkPostsAsRead, params);
}

function* createNewBoard({boardId}: Of<typeof messageBoardsActions.createNewBoard>): Task {
  yield put(boardId ? {type: CREATE_NEW_BOARD.SUCCESS, boardId} : {type: CREATE_NEW_BOARD.FAILURE});
}

export function* createMessageBoardsSaga(): Task {
  yield all([
    takeLatest(types.UPDATE_MESSAGE_BOARD, attempt(updateMessageBoard)),
    takeLatest(MARK_MSGS_READ.REQUEST, attempt(markMessagesRead)),
    takeLatest(MARK_POSTS_READ.REQUEST, attempt(markPostsRead)),
    takeLatest(CREATE_NEW_BOARD.REQUEST, createNewBoard),
  ]);
}
