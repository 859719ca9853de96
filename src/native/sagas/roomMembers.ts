import {call, put} from 'redux-saga/effects';
import {accountStore} from '@/database';
import {BoardsDao, PostsDao} from '@/database/operations';
import {userFirst} from '@/lib/names';
import {closeRoom} from '@/lib/navigationService';
import {discussionActionTypes as types} from '@/store/actions/discussion';
import {takeEvery, takeLatest, takeLatestOfEach} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {BOARDS, mute, removeStored} from './boardChanges';
import {forwardOnce} from './forwarding';
import {
  USER,
  atOnce,
  attempt,
  keep,
  orGone,
  reportEnd,
  server,
  showAndTell,
  showRefusal,
  tellRefusal,
  type Task,
} from './steps';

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
function* deleteRoom({_params: {rId, fromManageDiscussion}}: AppAction): Task {
  const {data} = yield* orGone(server.delete(`${BOARDS}/${rId}`));
  if (fromManageDiscussion === true) yield call(closeRoom);
  yield put({type: types.DELETE_DISCUSSION_SUCCESSFUL, payload: data, deletedBoardId: rId});
  yield* removeStored(rId);
}

// The user's own marks. Stars and read marks show at once, also without a network.

function* muteRoom({_params: {boardId}, payload}: AppAction): Task {
  yield* mute(boardId, payload);
}

function* starRoom({_params: {wsId, rId}, payload, updataDiscData}: AppAction): Task {
  const {markAsStar} = payload;
  const show = (isOn: boolean) => BoardsDao.updateStarStatus(rId, isOn);
  const request = server.put(`api/1.1/zv/ws/${wsId}/boards/${rId}/star`, payload);
  const {data} = yield* atOnce(show, markAsStar, request);
  yield put({
    type: types.STAR_BOARD_SUCCESSFUL,
    payload: {starABoard: data, starValue: markAsStar, updataDiscData},
  });
}

const changeMark = (isRead: boolean) =>
  function* ({_params: {rId}, payload}: AppAction): Task {
    const show = (isOn: boolean) => BoardsDao.updateUnreadCount(rId, isOn);
    yield* atOnce(show, isRead, server.put(`${BOARDS}/${rId}/posts`, payload));
  };
/** Nobody asked for the mark that a room gets when the user looks at it. */
const mark = (isRead: boolean) => (action: AppAction) =>
  attempt(changeMark(isRead), action.isSeen ? undefined : showAndTell(types.MARK_AS_UNREAD_FAILURE))(action);

// Reminders on posts

const REMIND = `${USER}/notifications/remind`;

/** Whatever comes of it, who asked hears it first. */
const answering = (change: (action: any) => Task, failureType: string) =>
  function* (action: AppAction): Task {
    let result: AppAction | undefined;
    let isDone = false;
    try {
      const done = yield* change(action);
      result = {...done, userId: accountStore.getUserId()};
      isDone = true;
    } catch (failure: any) {
      result = failure && {type: failureType, error: failure.message};
    }
    yield call(action.onFinish, isDone);
    if (result) yield put(result);
  };

function* createReminder({payloads}: AppAction): Task {
  const {data} = yield server.post(REMIND, payloads);
  yield* keep(PostsDao.updatePostReminder, payloads.resourceId, data);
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
  const {data} = yield* orGone(server.delete(`${BOARDS}/${boardId}/posts/${postId}/comments/${commentID}`));
  yield call(PostsDao.deleteComment, postId, commentID);
  if (data) yield put({type: types.DELETE_POSTCOMMENT_SUCCESSFUL, payload: data});
}

const roomOf = ({_params}: AppAction): string => _params.rId;
/** Those whose access changes, in their room. */
const peopleOf = ({_params, payload}: AppAction): string =>
  [_params.rId, ...(payload.members ?? []).map(({userId}: MemberAccess) => userId)].join();

export const roomMemberWatchers = () => [
  takeLatestOfEach(types.GET_MEMBERS, roomOf, getMembers),
  takeLatestOfEach(
    types.ADD_MEMBER_DISCUSSION,
    roomOf,
    attempt(addMembers, showAndTell(types.LEAVE_DISCUSSION_FAILURE, 'error')),
  ),
  takeLatestOfEach(
    types.ADD_MEMBER_ACCESS,
    peopleOf,
    attempt(reportEnd(setAccess), showAndTell(types.ADD_MEMBER_ACCESS_FAILURE, 'error')),
  ),
  takeLatestOfEach(
    types.LEAVE_DISCUSSION,
    roomOf,
    attempt(leave, showAndTell(types.LEAVE_DISCUSSION_FAILURE, 'error')),
  ),
  takeLatestOfEach(
    types.DELETE_DISCUSSION,
    roomOf,
    attempt(deleteRoom, showAndTell(types.DELETE_DISCUSSION_FAILURE, 'error')),
  ),
  takeLatestOfEach(
    types.MUTE_UN_MUTE,
    ({_params}) => _params.boardId,
    attempt(muteRoom, showAndTell(types.MUTE_UN_MUTE_FAILURE)),
  ),
  takeLatestOfEach(
    types.STAR_BOARD,
    roomOf,
    attempt(starRoom, showAndTell(types.STAR_BOARD_FAILURE, 'error')),
  ),
  takeLatestOfEach(types.MARK_AS_UNREAD, roomOf, mark(false)),
  takeLatestOfEach(types.MARK_AS_READ, roomOf, mark(true)),
  takeLatestOfEach(
    types.CREATE_REMINDER,
    ({payloads}) => payloads.resourceId,
    answering(createReminder, types.CREATE_REMINDER_FAILURE),
  ),
  takeLatestOfEach(
    types.DELETE_REMINDER,
    ({payload}) => payload.postId,
    answering(deleteReminder, types.DELETE_REMINDER_FAILURE),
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
  takeEvery(types.DELETE_POSTCOMMENT, attempt(deleteComment, showRefusal)),
];
