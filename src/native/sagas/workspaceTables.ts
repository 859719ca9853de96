import {all, call} from 'redux-saga/effects';
import {type workspaceActions, workspaceActionTypes as types} from '@/store/actions/workspaces';
import {takeLatestOfEach} from '@/store/effects';
import type {ActionOf} from '@/store/reducer';
import {BOARDS} from './shared/boardRequests';
import {server, type Saga} from './shared/sagaHelpers';

type EditRow = ActionOf<typeof workspaceActions.editTableRow>;

const rowUrl = ({boardId, tableId, rowId}: EditRow['payload']['params']) =>
  `${BOARDS}/${boardId}/tables/${tableId}/rows/${rowId}`;

function* editRow({payload, onSuccess}: EditRow): Saga {
  let answer;
  try {
    answer = yield* server.put(rowUrl(payload.params), payload.data);
  } catch {
    return yield call(onSuccess, 'fail');
  }
  yield call(onSuccess, 'success', answer.data);
}

export function* workspaceTablesSaga(): Saga {
  yield all([takeLatestOfEach(types.EDIT_TABLE_ROW, ({payload}) => rowUrl(payload.params), editRow)]);
}
