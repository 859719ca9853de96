import {call, put} from 'redux-saga/effects';
import {accountStore} from '@/database';
import {BoardsDao, PostsDao} from '@/database/operations';
import {userFirst} from '@/lib/names';
import {closeRoom} from '@/lib/navigationService';
import {discussionActionTypes as types} from '@/store/actions/discussion';
import {takeEvery, takeLatest, takeLatestOfEach} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {BOARDS, mute, removeStored} from './boardChanges';
import {USER, attempt, reportEnd, server, showRefusal, tellRefusal, type Task} from './steps';

// The people of a room

function* getMembers({_params: {rId}}: AppAction): Task {
  try {
    const {data} = yield server.get(`${BOARDS}/${rId}/members`);
    const payload = {boardMembers: {members: userFirst(data.members)}, boardId: rId};
    yield put({type: types.GET_MEMBERS_SUCCESSFUL, payload});
    yield call(BoardsDao.updateBoardMembers, rId, data.members);
  } catch (failure: any) {
    yield put({type: types.GET_MEMBERS_FAILURE, error: failure?.message});
  }
}

function* addMembers(action: AppAction): Task {
  const {_params, payload, onSuccess} = action;
  const {data} = yield server.put(`${BOARDS}/${_params.rId}/members`, payload);
  yield* getMembers(action);
  if (onSuccess) yield call(onSuccess);
  const {addMembers: added, invitedMembers: invited} = payload;
  const result = {...data, ...(added && {addMembers: true}), ...(invited && {invitedMembers: true})};
  yield put({type: types.LEAVE_DISCUSSION_SUCCESSFUL, payload: result});
}

type MemberAccess = {userId: string; access: number};

function* setAccess({_params: {wsId, rId}, payload}: AppAction): Task {
  yield server.put(`api/1.1/zv/ws/${wsId}/boards/${rId}/access`, payload);
  const members = payload.members?.map(({userId, access}: MemberAccess) => ({id: userId, access}));
  if (members) yield call(BoardsDao.updateMemberAccess, rId, members);
}

function* accessFailed(failure: any): Task {
  yield* showRefusal(failure);
  yield* tellRefusal(types.ADD_MEMBER_ACCESS_FAILURE, 'error')(failure);
}

/** Leaves a room, or takes somebody out of it; the stored room follows the event of it. */
function* leave(action: AppAction): Task {
  const {_params, payload, onSuccessCB} = action;
  const {rId} = _params;
  yield server.put(`${BOARDS}/${rId}/members`, payload);
  if (onSuccessCB) yield call(onSuccessCB);
  if (!payload.removeMembers) return yield put({type: types.DELETE_DISCUSSION_SUCCESSFUL});
  yield* getMembers(action);
  yield put({type: types.LEAVE_DISCUSSION_SUCCESSFUL, boardId: rId});
}
function* membersFailed(failure: any): Task {
  yield* showRefusal(failure);
  yield* tellRefusal(types.LEAVE_DISCUSSION_FAILURE, 'error')(failure);
}

function* deleteRoom({_params: {rId, fromManageDiscussion}}: AppAction): Task {
  const {data} = yield server.delete(`${BOARDS}/${rId}`);
  if (fromManageDiscussion === true) yield call(closeRoom);
  yield put({type: types.DELETE_DISCUSSION_SUCCESSFUL, payload: data, deletedBoardId: rId});
  yield* removeStored(rId);
}

function* deleteFailed(failure: any): Task {
  yield* showRefusal(failure);
  yield* tellRefusal(types.DELETE_DISCUSSION_FAILURE, 'error')(failure);
}

// The user's own marks. Stars and read marks show at once, also without a network.

function* muteRoom({_params: {boardId}, payload}: AppAction): Task {
  yield* mute(boardId, payload);
}

function* starRoom({_params: {wsId, rId}, payload, updataDiscData}: AppAction): Task {
  const {markAsStar} = payload;
  yield call(BoardsDao.updateStarStatus, rId, markAsStar);
  const {data} = yield server.put(`api/1.1/zv/ws/${wsId}/boards/${rId}/star`, payload);
  yield put({
    type: types.STAR_BOARD_SUCCESSFUL,
    payload: {starABoard: data, starValue: markAsStar, updataDiscData},
  });
}

const mark = (isRead: boolean) =>
  function* ({_params: {rId}, payload}: AppAction): Task {
    yield call(BoardsDao.updateUnreadCount, rId, isRead);
    yield server.put(`${BOARDS}/${rId}/posts`, payload);
  };

// Reminders on posts

const REMIND = `${USER}/notifications/remind`;

/** Whatever comes of it, the sheet that asked closes first. */
const closing = (change: (action: any) => Task, failureType: string) =>
  function* (action: AppAction): Task {
    let result: AppAction | undefined;
    try {
      const done = yield* change(action);
      result = {...done, userId: accountStore.getUserId()};
    } catch (failure: any) {
      result = failure && {type: failureType, error: failure.message};
    }
    yield call(action.onFinish);
    if (result) yield put(result);
  };

function* createReminder({payloads}: AppAction): Task {
  const {data} = yield server.post(REMIND, payloads);
  yield call(PostsDao.updatePostReminder, payloads.resourceId, data);
  return {type: types.CREATE_REMINDER_SUCCESSFUL, payload: data};
}
function* deleteReminder({payload: {postId}}: AppAction): Task {
  yield server.delete(`${REMIND}?resourceId=${postId}`);
  return {type: types.DELETE_REMINDER_SUCCESSFUL, payload: postId};
}

function* showReminders(userId: string, postId = ''): Task {
  const {data} = yield server.get(`api/1.1/zv/users/${userId}/notifications/remind${postId && `/${postId}`}`);
  yield put({type: types.GET_REMINDERS_SUCCESSFUL, payload: {reminders: data}});
}

// Posts and comments

function* forward({_params: {userId}, payload, onSuccessCB}: AppAction): Task {
  yield server.post(`api/1.1/zv/users/${userId}/forward`, payload);
  yield call(onSuccessCB);
}
function* forwardPost(action: AppAction): Task {
  try {
    yield* forward(action);
  } catch (failure) {
    yield call(action.onFailureCB);
    yield* showRefusal(failure);
  }
}

function* deleteComment({params: {boardId, postId, commentID}}: AppAction): Task {
  const {data} = yield server.delete(`${BOARDS}/${boardId}/posts/${postId}/comments/${commentID}`);
  yield call(PostsDao.deleteComment, postId, commentID);
  if (data) yield put({type: types.DELETE_POSTCOMMENT_SUCCESSFUL, payload: data});
}

const roomOf = ({_params}: AppAction): string => _params.rId;
/** Those whose access changes, in their room. */
const peopleOf = ({_params, payload}: AppAction): string =>
  [_params.rId, ...(payload.members ?? []).map(({userId}: MemberAccess) => userId)].join();

export const roomMemberWatchers = () => [
  takeLatestOfEach(types.GET_MEMBERS, roomOf, getMembers),
  takeLatestOfEach(types.ADD_MEMBER_DISCUSSION, roomOf, attempt(addMembers, membersFailed)),
  takeLatestOfEach(types.ADD_MEMBER_ACCESS, peopleOf, attempt(reportEnd(setAccess), accessFailed)),
  takeLatestOfEach(types.LEAVE_DISCUSSION, roomOf, attempt(leave, membersFailed)),
  takeLatestOfEach(types.DELETE_DISCUSSION, roomOf, attempt(deleteRoom, deleteFailed)),
  takeLatestOfEach(
    types.MUTE_UN_MUTE,
    ({_params}) => _params.boardId,
    attempt(muteRoom, tellRefusal(types.MUTE_UN_MUTE_FAILURE)),
  ),
  takeLatestOfEach(
    types.STAR_BOARD,
    roomOf,
    attempt(starRoom, tellRefusal(types.STAR_BOARD_FAILURE, 'error')),
  ),
  takeLatestOfEach(
    types.MARK_AS_UNREAD,
    roomOf,
    attempt(mark(false), tellRefusal(types.MARK_AS_UNREAD_FAILURE)),
  ),
  takeLatestOfEach(types.MARK_AS_READ, roomOf, attempt(mark(true))),
  takeLatestOfEach(
    types.CREATE_REMINDER,
    ({payloads}) => payloads.resourceId,
    closing(createReminder, types.CREATE_REMINDER_FAILURE),
  ),
  takeLatestOfEach(
    types.DELETE_REMINDER,
    ({payload}) => payload.postId,
    closing(deleteReminder, types.DELETE_REMINDER_FAILURE),
  ),
  takeLatest(
    types.GET_REMINDERS,
    attempt(({params}) => showReminders(params.userId), tellRefusal(types.GET_REMINDERS_FAILURE)),
  ),
  takeLatest(
    types.GET_REMINDERS_ON_POST,
    attempt(
      ({_params}) => showReminders(_params.userId, _params.postId),
      tellRefusal(types.GET_REMINDERS_FAILURE),
    ),
  ),
  takeEvery(types.FORWARD_POST, forwardPost),
  takeEvery(types.DELETE_POSTCOMMENT, attempt(deleteComment)),
];
