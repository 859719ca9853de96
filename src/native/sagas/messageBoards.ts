import {all, call, put} from 'redux-saga/effects';
import {BoardsDao, QueryItemsDao} from '@/database/operations';
import {actionTypeGroups} from '@/lib/actionTypes';
import {messageBoardsActionTypes as types} from '@/store/actions/messageBoards';
import {takeLatest} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {attempt, loading, type Task} from './steps';

const {MARK_MSGS_READ, MARK_POSTS_READ, QUERY_ITEM, CREATE_NEW_BOARD} = actionTypeGroups;

const listLoader = (isOn: boolean) => ({
  type: isOn ? types.MessageBoardsListLoading : types.MessageBoardsLoaded,
});

function* setFilter({_params: {queryParam}}: AppAction): Task {
  yield put({type: types.UPDATE_BOARDS_FILTER, filter: queryParam});
}
const getBoards = (action: AppAction): Task => loading(listLoader, setFilter(action));

function* getShareBoards({_params}: AppAction): Task {
  const payload = yield* loading(listLoader, readShareBoards(_params));
  yield put({type: types.GET_SHARE_BOARDS_SUCCESSFUL, payload});
}
function* readShareBoards(_params: unknown): Task {
  return yield call(BoardsDao.getBoardsShare, _params);
}

function* updateMessageBoard({payload}: AppAction): Task {
  yield call(BoardsDao.updateBoard, payload);
  yield put({type: types.UPDATE_WORKSPACE}); // the workspaces' list may name the board
}

// Read marks that the user made on another device

function* markMessagesRead({params}: AppAction): Task {
  if (!params.boardId || !params.lastMsgReadId) return;
  yield call(BoardsDao.doMarkMessagesAsRead, params);
  yield put({type: MARK_MSGS_READ.SUCCESS});
}
function* markPostsRead({params}: AppAction): Task {
  if (!params.boardId || !params.lastReadPostId) return;
  yield call(BoardsDao.doMarkPostsAsRead, params);
  yield put({type: MARK_POSTS_READ.SUCCESS});
}

function* getQueryItem({filter}: AppAction): Task {
  try {
    yield put({type: QUERY_ITEM.SUCCESS, queryItem: yield call(QueryItemsDao.getQueryItem, filter)});
  } catch {
    yield put({type: QUERY_ITEM.FAILURE});
  }
}

function* createNewBoard({boardId}: AppAction): Task {
  yield put(boardId ? {type: CREATE_NEW_BOARD.SUCCESS, boardId} : {type: CREATE_NEW_BOARD.FAILURE});
}

export function* createMessageBoardsSaga(): Task {
  yield all([
    takeLatest(types.GET_BOARDS, getBoards),
    takeLatest(types.UPDATE_MESSAGE_BOARD, attempt(updateMessageBoard)),
    takeLatest(types.GET_SHARE_BOARDS, attempt(getShareBoards)),
    takeLatest(MARK_MSGS_READ.REQUEST, attempt(markMessagesRead)),
    takeLatest(MARK_POSTS_READ.REQUEST, attempt(markPostsRead)),
    takeLatest(QUERY_ITEM.REQUEST, getQueryItem),
    takeLatest(CREATE_NEW_BOARD.REQUEST, createNewBoard),
  ]);
}
