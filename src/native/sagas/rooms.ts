import {all, call, put} from 'redux-saga/effects';
import {BoardsDao} from '@/database/operations';
import {discussionActionTypes as types} from '@/store/actions/discussion';
import {showLoader} from '@/store/actions/home';
import {takeEvery, takeLatest} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {BOARDS, recordIdOf} from './boardChanges';
import {previewSaga} from './posts';
import {roomMemberWatchers} from './roomMembers';
import {
  USER,
  attempt,
  encodeEmail,
  keep,
  keepAnswer,
  loading,
  nativeLoader,
  passOn,
  reportEnd,
  server,
  showAndTell,
  showRefusal,
  tellRefusal,
  type Task,
} from './steps';

type Room = {wsId: string; rId: string};
const ROOM = ({wsId, rId}: Room) => `api/1.1/zv/ws/${wsId}/boards/${rId}`;

/** Fetches the rooms of a workspace, all at once; the screens watch the stored ones. */
function* getRooms({_params: {wsId, offset, showLoader: isShown}}: AppAction): Task {
  const isLoadMore = Boolean(offset);
  const loader: (value: any) => AppAction = isLoadMore ? nativeLoader('LOADING_MORE_BOARDS') : showLoader;
  try {
    if (isShown) yield put(loader(isLoadMore || 'loading discussions'));
    const {data} = yield server.get(`api/1.1/zv/ws/${wsId}/boards`);
    const boards = data.boards ?? [];
    if (boards.length) yield call(BoardsDao.updateBoards(data));
    const payload = {moreAvailable: false, boards, wsId};
    yield put({type: types.GET_DISCUSSIONS_SUCCESSFUL, payload, isLoadMore});
  } catch (failure) {
    yield* tellRefusal(types.GET_DISCUSSIONS_FAILURE)(failure);
    return false;
  } finally {
    yield put(loader(false));
  }
}

/** The address by which posts reach the room comes with the switch that allows them. */
function* emailSettings(rId: string, friendlyAliasEmailId?: string): Task {
  if (friendlyAliasEmailId) return {friendlyAliasEmailId};
  const {data} = yield server.get(`${BOARDS}/${rId}/generateEmailId?isEmailEnabled=true`);
  const payload = {friendlyAliasEmailId: data.friendlyAliasEmailId};
  yield put({type: types.EMAILID_UPDATE, payload});
  return data;
}
function* editRoom(action: AppAction): Task {
  const {_params, payload, updataDiscData, isPostViaEmail, friendlyAliasEmailId, callBack} = action;
  const {rId} = _params;
  try {
    const reqObj = isPostViaEmail
      ? {...(yield* emailSettings(rId, friendlyAliasEmailId)), ...payload}
      : payload;
    yield server.put(ROOM(_params), reqObj);
    yield put({type: types.EDIT_DISCUSSION_SUCCESSFUL, payload: {updataDiscData, boardId: rId, reqObj}});
    yield call(callBack, true, reqObj);
  } catch (failure) {
    yield call(callBack, false, failure);
    yield* showRefusal(failure);
    yield* tellRefusal(types.EDIT_DISCUSSION_FAILURE, 'error')(failure);
  }
}

function* postViaEmail({_params: {wsId, rId}}: AppAction): Task {
  yield put({type: types.POST_VIA_EMAIL_SUCCESSFUL, payload: undefined}); // forgets the last address
  const {data} = yield server.get(
    `api/1.1/zv/ws/${wsId}/generateboardEmailId?isEmailEnabled=true&boardId=${rId}`,
  );
  yield put({type: types.POST_VIA_EMAIL_SUCCESSFUL, payload: data});
}

const showAvailability = (checkEmailAvailable?: unknown) =>
  put({type: types.CHECK_EMAIL_AVAILABILITY_SUCCESSFUL, payload: {checkEmailAvailable}});

function* fetchAvailability({rId, emailId}: any): Task {
  return (yield server.get(`${BOARDS}/${rId}/checkAliasEmail/${encodeEmail(emailId)}`)).data;
}
function* checkEmail({_params}: AppAction): Task {
  yield showAvailability(); // forgets the last answer
  const loader = nativeLoader('CHECK_EMAIL_AVAILABILITY_LOADER');
  yield showAvailability(yield* loading(loader, fetchAvailability(_params)));
}

/** An emoji is the picture itself; of a linked picture the server keeps a copy first. */
function* setIcon({_params, payload}: AppAction): Task {
  if (payload.logo?.type === 'emoji') {
    const {data} = yield server.put(ROOM(_params), payload);
    const recordId = yield* recordIdOf(data.id);
    if (recordId) yield call(BoardsDao.editBoard, recordId, {logo: data.logo});
    return;
  }
  const {data} = yield server.post(`${USER}/link/upload`, payload.imageUrl);
  const logo = {type: 'link', val: {thumbnails: data?.thumbnails ?? []}};
  yield server.put(ROOM(_params), {logo});
  yield put({type: types.DISCUSSION_ICON_SUCCESSFUL});
}

const getWorkspacesWithRooms = keepAnswer(types.DISC_WORKSPACES_SUCCESSFUL, () =>
  server.get(`${USER}/ws?hasboard=discussion`),
);

const changeOnServer = attempt(function* ({payload}: AppAction): Task {
  const {data} = yield server.put(`${BOARDS}/${payload.boardId}`, payload.data);
  yield* keep(BoardsDao.updateBoard, data);
}, showRefusal);

/** Stores a room that an event or a screen brings, after the server has taken a change where it must. */
function* updateRoom(action: AppAction): Task {
  const {payload} = action;
  if (payload.serverUpdateRequired === true) yield* changeOnServer(action);
  else yield call(BoardsDao.updateBoard, payload.response ?? payload);
}

function* resolveBoards({payload}: AppAction): Task {
  const {data} = yield server.post(`${BOARDS}/resolve`, payload);
  if (data.boards?.length) yield call(BoardsDao.updateBoards(data));
  yield put({type: types.RESOLVED_BOARD_SUCCESSFUL, payload: {resolveBoard: data}});
}

function* getExistingContact({_params: {offset, limit}}: AppAction): Task {
  yield server.get(`${BOARDS}?type=message&offset=${offset}&limit=${limit}`);
}

function* discussionListSaga(): Task {
  yield all([
    takeLatest(types.GET_DISCUSSIONS, reportEnd(getRooms)),
    takeLatest(types.ACTIVE_DISCUSSION, passOn(types.ACTIVE_DISCUSSION_SUCCESSFUL)),
    takeLatest(types.DISCUSSION_STATUS, passOn(types.DISCUSSION_STATUS_SUCCESSFUL)),
    takeLatest(types.ACTIVE_WORKSPACE_ID, passOn(types.ACTIVE_WORKSPACE_ID_SUCCESSFUL)),
    takeLatest(types.COPY_EMAIL, passOn(types.COPY_EMAIL_SUCCESSFUL)),
    takeEvery(types.EDIT_DISCUSSION, editRoom),
    takeLatest(types.POST_VIA_EMAIL, attempt(postViaEmail, tellRefusal(types.POST_VIA_EMAIL_FAILURE))),
    takeLatest(
      types.CHECK_EMAIL_AVAILABILITY,
      attempt(checkEmail, showAndTell(types.CHECK_EMAIL_AVAILABILITY_FAILURE)),
    ),
    takeLatest(types.DISCUSSION_ICON, attempt(setIcon, tellRefusal(types.DISCUSSION_ICON_FAILURE, 'error'))),
    takeLatest(
      types.DISC_WORKSPACES,
      attempt(getWorkspacesWithRooms, tellRefusal(types.DISC_WORKSPACES_FAILURE, 'error')),
    ),
    takeEvery(types.UPDATE_DISCUSSION_BOARD, attempt(updateRoom)),
    takeLatest(types.RESOLVED_BOARD, attempt(resolveBoards)),
    takeLatest(types.GET_EXISTING_CONTACT, attempt(getExistingContact)),
    ...roomMemberWatchers(),
  ]);
}

/** Rooms, and what is written in them. */
export function* discussionRootSaga(): Task {
  yield all([call(discussionListSaga), call(previewSaga)]);
}
