import {call, put} from 'redux-saga/effects';
import {BoardsDao, PostsDao} from '@/database/operations';
import {userFirst} from '@/lib/names';
import {closeRoom} from '@/lib/navigationService';
import {discussionActionTypes as types} from '@/store/actions/discussion';
import {takeEvery, takeLatestOfEach} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {BOARDS, mute, removeStored} from './boardChanges';
import {forwardOnce} from './forwarding';
import {USER, atOnce, attempt, keep, orGone, reportEnd, server, showRefusal, type Task} from './steps';

// The people of a room

function* getMembers({_params: {rId}}: AppAction): Task {
  try {
    const {data} = yield server.get(`${BOARDS}/${rId}/members`);
    const payload = {boardMembers: {members: userFirst(data.members)}, boardId: rId};
    yield put({type: types.GET_MEMBERS_SUCCESSFUL, payload});
    yield call(BoardsDao.updateBoardMembers, rId, data.members);
  } catch {
    // The stored members stay.
  }
}

function* addMembers(action: AppAction): Task {
  const {_params, payload, onSuccess} = action;
  yield server.put(`${BOARDS}/${_params.rId}/members`, payload);
  yield* getMembers(action);
  if (onSuccess) yield call(onSuccess);
}

type MemberAccess = {userId: string; access: number};

function* setAccess({_params: {wsId, rId}, payload}: AppAction): Task {
  yield server.put(`api/1.1/zv/ws/${wsId}/boards/${rId}/access`, payload);
  const members = payload.members?.map(({userId, access}: MemberAccess) => ({id: userId, access}));
  if (members) yield call(BoardsDao.updateMemberAccess, rId, members);
}

/** Leaves a room, or takes somebody out of it; the stored room follows the event of it. */
function* leave(action: AppAction): Task {
  const {_params, payload, onSuccessCB} = action;
  const {rId} = _params;
  yield server.put(`${BOARDS}/${rId}/members`, payload);
  if (onSuccessCB) yield call(onSuccessCB);
  if (payload.removeMembers) yield* getMembers(action);
}
function* deleteRoom({_params: {rId, fromManageDiscussion}}: AppAction): Task {
  yield* orGone(server.delete(`${BOARDS}/${rId}`));
  if (fromManageDiscussion === true) yield call(closeRoom);
  yield* removeStored(rId);
}

// The user's own marks. Stars and read marks show at once, also without a network.

function* muteRoom({_params: {boardId}, payload}: AppAction): Task {
  yield* mute(boardId, payload);
}

function* starRoom({_params: {wsId, rId}, payload}: AppAction): Task {
  const show = (isOn: boolean) => BoardsDao.updateStarStatus(rId, isOn);
  const request = server.put(`api/1.1/zv/ws/${wsId}/boards/${rId}/star`, payload);
  yield* atOnce(show, payload.markAsStar, request);
}

const changeMark = (isRead: boolean) =>
  function* ({_params: {rId}, payload}: AppAction): Task {
    const show = (isOn: boolean) => BoardsDao.updateUnreadCount(rId, isOn);
    yield* atOnce(show, isRead, server.put(`${BOARDS}/${rId}/posts`, payload));
  };
/** Nobody asked for the mark that a room gets when the user looks at it. */
const mark = (isRead: boolean) => (action: AppAction) =>
  attempt(changeMark(isRead), action.isSeen ? undefined : showRefusal)(action);

function* createReminder({payloads, onFinish}: AppAction): Task {
  let isDone = false;
  try {
    const {data} = yield server.post(`${USER}/notifications/remind`, payloads);
    yield* keep(PostsDao.updatePostReminder, payloads.resourceId, data);
    isDone = true;
  } catch {
    // Who asked tells it.
  }
  yield call(onFinish, isDone);
}

// Posts and comments

function* forwardPost({payload, onSuccessCB, onFailureCB}: AppAction): Task {
  try {
    yield* forwardOnce(payload);
  } catch (failure) {
    yield call(onFailureCB);
    return yield* showRefusal(failure);
  }
  yield call(onSuccessCB);
}

function* deleteComment({params: {boardId, postId, commentID}}: AppAction): Task {
  yield* orGone(server.delete(`${BOARDS}/${boardId}/posts/${postId}/comments/${commentID}`));
  yield call(PostsDao.deleteComment, postId, commentID);
}

const roomOf = ({_params}: AppAction): string => _params.rId;
/** Those whose access changes, in their room. */
const peopleOf = ({_params, payload}: AppAction): string =>
  [_params.rId, ...(payload.members ?? []).map(({userId}: MemberAccess) => userId)].join();

export const roomMemberWatchers = () => [
  takeLatestOfEach(types.GET_MEMBERS, roomOf, getMembers),
  takeLatestOfEach(types.ADD_MEMBER_DISCUSSION, roomOf, attempt(addMembers, showRefusal)),
  takeLatestOfEach(types.ADD_MEMBER_ACCESS, peopleOf, attempt(reportEnd(setAccess), showRefusal)),
  takeLatestOfEach(types.LEAVE_DISCUSSION, roomOf, attempt(leave, showRefusal)),
  takeLatestOfEach(types.DELETE_DISCUSSION, roomOf, attempt(deleteRoom, showRefusal)),
  takeLatestOfEach(types.MUTE_UN_MUTE, ({_params}) => _params.boardId, attempt(muteRoom, showRefusal)),
  takeLatestOfEach(types.STAR_BOARD, roomOf, attempt(starRoom, showRefusal)),
  takeLatestOfEach(types.MARK_AS_UNREAD, roomOf, mark(false)),
  takeLatestOfEach(types.MARK_AS_READ, roomOf, mark(true)),
  takeLatestOfEach(types.CREATE_REMINDER, ({payloads}) => payloads.resourceId, createReminder),
  takeEvery(types.FORWARD_POST, forwardPost),
  takeEvery(types.DELETE_POSTCOMMENT, attempt(deleteComment, showRefusal)),
];
