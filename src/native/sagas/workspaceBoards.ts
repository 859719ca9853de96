import {all, call, put} from 'redux-saga/effects';
import {commonActions, type ToastRequest} from '@/store/actions/common';
import {discussionActionTypes} from '@/store/actions/discussion';
import {showLoader} from '@/store/actions/home';
import {workspaceActions, workspaceActionTypes as types} from '@/store/actions/workspace';
import {takeLatest} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {BOARDS} from './boardChanges';
import {attempt, keepAnswer, loading, server, type Task} from './steps';

const BOARDS_OF = ({wsId}: {wsId: string}) => `/api/1.1/zv/ws/${wsId}/boards`;
const BOARD = (payload: {wsId: string; boardId: string}) => `${BOARDS_OF(payload)}/${payload.boardId}`;

const flag = (payload: string) => put({type: types.WORKSPACE_STATUS_FLAG, payload});
const toast = (severity: ToastRequest['severity'], detail: string) =>
  put(commonActions.setToastMessage({severity, detail, life: 5000}));

const fetchBoards = keepAnswer(types.GET_WORKSPACE_BOARDS_SUCCESS, ({payload: wsId}) =>
  server.get(BOARDS_OF({wsId})),
);
const getBoards = (action: AppAction) =>
  loading(showLoader, fetchBoards(action), 'Loading Workspace Boards...');
const fetchBoard = keepAnswer(types.GET_SPECIFIC_BOARD_SUCCESS, ({payload}) => server.get(BOARD(payload)));
const getBoard = (action: AppAction) => loading(showLoader, fetchBoard(action), 'Loading Board...');
const getTopics = keepAnswer(types.GET_WS_BOARDS_SUCCESS, ({payload: wsId}) =>
  server.get(`/api/1.1/zv/ws/${wsId}/topics`),
);

function* sendNew({wsId, boards}: any): Task {
  yield server.post(BOARDS_OF({wsId}), {boards});
  yield flag('boardAdded');
}
function* addBoard({payload}: AppAction): Task {
  yield flag('');
  yield* loading(showLoader, sendNew(payload), 'Adding New Board ...');
}

function* editBoard({payload}: AppAction): Task {
  yield put({type: types.RENAME_BOARD_SUCCESS, payload: ''});
  yield server.put(BOARD(payload), payload.data);
  yield put({type: types.RENAME_BOARD_SUCCESS, payload: 'boardEdited'});
  yield put(workspaceActions.getSpecificBoardData(payload));
  yield toast('success', 'Board edited successfully.');
}

function* removeBoard(payload: any): Task {
  yield flag('');
  yield server.delete(BOARD(payload));
  yield put(workspaceActions.getWorkSpaceData(payload.wsId));
  yield flag('boardDeleted');
}
const deleteBoard = ({payload}: AppAction) => loading(showLoader, removeBoard(payload), 'Deleting Board...');

const checkName = keepAnswer(types.GET_BN_AVAILABILITY_SUCCESS, ({payload}) =>
  server.get(`${BOARDS_OF(payload)}/check?name=${encodeURIComponent(payload.name)}`),
);
function* nameIsTaken(): Task {
  yield toast('failure', 'The current name is not available.');
}

function* setLinkScope({payload: {boardId, data, link}}: AppAction): Task {
  yield server.put(`${BOARDS}/${boardId}/link`, data);
  const reqObj = {link: {...link, ...data}};
  yield put({type: discussionActionTypes.EDIT_DISCUSSION_SUCCESSFUL, payload: {boardId, reqObj}});
}

// Rows of tables

const TABLE = ({boardId, tableId}: any) => `${BOARDS}/${boardId}/tables/${tableId}`;
const ROW = (row: any) => `${TABLE(row)}/rows/${row.rowId}`;

function* getRow({payload, onSuccess}: AppAction): Task {
  const {data} = yield server.get(ROW(payload));
  yield call(onSuccess, 'success', data);
}
function* getHeader({payload, onSuccess}: AppAction): Task {
  const {data} = yield server.get(TABLE(payload));
  yield call(onSuccess, 'success', data);
}
function* editRow({payload, onSuccess}: AppAction): Task {
  let answer;
  try {
    answer = yield server.put(ROW(payload.params), payload.data);
  } catch {
    return yield call(onSuccess, 'fail');
  }
  yield put({type: types.EDIT_TABLE_ROW_SUCCESS, payload: answer.data});
  yield call(onSuccess, 'success', answer.data);
}

export function* workspaceBoardsSaga(): Task {
  yield all([
    takeLatest(types.GET_WORKSPACE_DATA, attempt(getBoards)),
    takeLatest(types.GET_SPECIFIC_BOARD_DATA, attempt(getBoard)),
    takeLatest(types.GET_WS_BOARDS, attempt(getTopics)),
    takeLatest(types.ADD_NEW_BOARD, attempt(addBoard)),
    takeLatest(types.EDIT_BOARD, attempt(editBoard)),
    takeLatest(types.DELETE_BOARD, attempt(deleteBoard)),
    takeLatest(types.GET_BN_AVAILABILITY, attempt(checkName, nameIsTaken)),
    takeLatest(types.CHANGE_BOARD_LINK_SCOPE, attempt(setLinkScope)),
    takeLatest(types.GET_WORKSPACE_TABLE_DETAIL, attempt(getRow)),
    takeLatest(types.GET_TABLE_HEADER_DETAIL, attempt(getHeader)),
    takeLatest(types.EDIT_TABLE_ROW, editRow),
  ]);
}
