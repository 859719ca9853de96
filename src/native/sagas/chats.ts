import {all, call, put, spawn} from 'redux-saga/effects';
import {accountStore} from '@/database';
import {BoardsDao, MessagesDao} from '@/database/operations';
import {moment, noteAge} from '@/lib/answerAge';
import {HttpMethod} from '@/lib/actionTypes';
import {closerOfTop} from '@/lib/navigationService';
import {keyValue} from '@/platform/keyValue';
import {threadListActionTypes as types} from '@/store/actions/threadList';
import {invokeAPICall} from '@/store/api';
import {takeEvery, takeLatest, takeLatestOfEach} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {BOARDS, mute, removeStored} from './boardChanges';
import {
  attempt,
  idOf,
  keep,
  orGone,
  passOn,
  reportEnd,
  server,
  showAndTell,
  tell,
  tellRefusal,
  type Task,
} from './steps';

// New and open chats

const temporaryId = () => `chat_${100_000 + Math.floor(Math.random() * 900_000)}`;

function* newChat({_param}: AppAction): Task {
  if (_param === 'create') yield put({type: types.NEWCHAT_SUCCESSFUL, payload: temporaryId()});
  if (_param === 'close') yield put({type: types.NEWCHAT_FAILURE, payload: undefined});
}

/** Remembers the chat on screen also outside of the store, for notifications that wake the app. */
function* setActiveBoard({_param: {boardId}}: AppAction): Task {
  yield spawn(keep, keyValue.set, 'boardId', boardId || '');
  yield put(
    boardId
      ? {type: types.ACTIVE_BOARD_SUCCESSFUL, payload: boardId}
      : {type: types.ACTIVE_BOARD_FAILURE, payload: undefined},
  );
}

// Settings of a chat

function* rename({_params: {id}, payload}: AppAction): Task {
  const {data} = yield server.put(`${BOARDS}/${id}`, payload);
  yield* keep(BoardsDao.updateBoard, data);
  yield put({type: types.CHANGE_GROUP_NAME_SUCCESSFUL, payload: {editGroupName: data}});
}

function* muteChat({_params: {id}, payload}: AppAction): Task {
  const notifications = yield* mute(id, payload);
  yield put({type: types.MUTE_UNMUTE_THREAD_SUCCESSFUL, payload: {...notifications, threadId: id}});
}

function* star({_params: {id}, payload}: AppAction): Task {
  yield server.put(`${BOARDS}/${id}/star`, payload);
  yield call(BoardsDao.updateStarStatus, id, payload.markAsStar);
  yield put({type: types.STAR_MESSAGE_SUCCESSFUL, payload});
}

const isMethod = (name: string): name is HttpMethod => name in HttpMethod;

/** A choice from a menu that came with a message. */
function* choose({param: {url, method}, payload = {}}: AppAction): Task {
  if (!isMethod(method)) throw new Error(`No such method: ${method}`);
  const {data} = yield call(invokeAPICall, {url, method, data: payload});
  yield put({type: types.DROPDOWNMESSAGE_SUCCESSFUL, payload: data});
}

function* markRead({_params: {boardId}, payload}: AppAction): Task {
  const {data} = yield server.put(`${BOARDS}/${boardId}/messages`, payload);
  yield spawn(keep, BoardsDao.updateUnreadCount, boardId, true);
  yield put({type: types.MARK_BOARD_AS_READ_SUCCESSFUL, payload: data, boardId});
}
/** `unreadTemp` says what the chat then is: true for read. */
function* markUnread({_params: {id}, payload}: AppAction): Task {
  yield server.put(`${BOARDS}/${id}/messages`, payload);
  yield spawn(keep, BoardsDao.updateUnreadCount, id, payload.unreadTemp);
  yield put({type: types.MARK_UNREAD_THREAD_SUCCESSFUL, payload});
}

// Clearing, deleting and leaving

/** The messages go when the event of the clearing arrives. */
function* clearHistory({payload: {id}}: AppAction): Task {
  const {data} = yield server.delete(`${BOARDS}/${id}/history`);
  yield put({type: types.CLEAR_USER_CHAT_HISTORY_SUCCESSFUL, payload: data, boardId: id});
}

function* deleteLocally({boardId, dbId}: AppAction): Task {
  if (dbId) yield call(BoardsDao.deleteBoardById, dbId);
  else if (boardId) yield call(BoardsDao.deleteBoardBy_id, boardId);
}
function* deleteChat(action: AppAction): Task {
  const {boardId, fromGroupDetails} = action;
  const close = closerOfTop(fromGroupDetails ? 2 : 1);
  // A chat whose first message never went out is stored here alone.
  const {data} = boardId ? yield* orGone(server.delete(`${BOARDS}/${boardId}?forceDelete=true`)) : {};
  yield* deleteLocally(action);
  yield call(close);
  yield put({type: types.DELETE_USER_CHAT_MESSAGE_SUCCESSFUL, payload: data, boardId});
}

function* deleteGroup({boardId, id}: AppAction): Task {
  yield* orGone(server.delete(`${BOARDS}/${boardId}?forceDelete=true`));
  if (id) yield call(BoardsDao.deleteThread, id);
  else yield* removeStored(boardId);
  yield put({type: types.DELETE_GROUP_CHAT_SUCCESSFUL, boardId});
}

function* deleteConversation({payload: {id}}: AppAction): Task {
  yield* orGone(server.delete(`${BOARDS}/${id}`));
  yield* removeStored(id);
}

function* takeOut({_params: {_id}, payload, onStatus}: AppAction): Task {
  try {
    const {data} = yield server.put(`${BOARDS}/${_id}/members`, payload);
    const [memberId] = payload.removeMembers;
    yield* keep(BoardsDao.deleteUserFromThread, memberId, _id);
    if (memberId === accountStore.getUserId()) yield* keep(BoardsDao.updateIsMemberStatus, _id, false);
    yield call(onStatus, data, true);
    yield put({type: types.DELETE_USER_FROM_GROUP_SUCCESSFUL, payload: data});
  } catch (failure: any) {
    yield call(onStatus, failure?.data, false);
    yield* tellRefusal(types.DELETE_USER_FROM_GROUP_FAILURE)(failure);
  }
}

// Messages

function* deleteForMe(action: AppAction): Task {
  const {boardId, messageId} = action._params;
  const response = yield* orGone(server.delete(`${BOARDS}/${boardId}/messages/${messageId}`));
  yield put({type: types.DELETE_MESSAGE_SUCCESSFUL, payload: {...response, action}});
  yield call(action.callback);
}
function* deleteForEveryone(action: AppAction): Task {
  const {id, payload} = action._params;
  const response = yield* orGone(server.put(`${BOARDS}/${id}/messages/`, payload));
  yield call(action.callback);
  yield put({type: types.DELETE_MESSAGE_EVERYONE_SUCCESSFUL, payload: {...response, action}});
}

function* sendMessage({message, id}: AppAction): Task {
  const {data} = yield server.post(`${BOARDS}/${id}/messages`, message);
  yield put({type: types.SEND_MESSAGE_TO_THREAD_SUCCESS, payload: data});
}

/** A message that the presence socket told. */
function* updateMessage({payload: message, t}: AppAction): Task {
  // It may have to wait for its chat: what is told of it meanwhile is newer.
  noteAge(message, moment());
  const isUnread = t === 'm' && idOf(message.from) !== accountStore.getUserId();
  const store = () => call(MessagesDao.updateMessage, message, isUnread);
  // The write is asked for without waiting for the look-up: a recall that follows at once must come after it.
  const [isBoardStored] = yield all([call(BoardsDao.isBoardAvailable, message.boardId), store()]);
  if (isBoardStored) return;
  const {data} = yield server.get(`${BOARDS}/${message.boardId}`);
  yield call(BoardsDao.updateBoardForGet, data);
  yield store();
}

const findMessage = (id: string) => server.get(`api/_resolve/message?id=${id}`);

function* resolveMessage({_params: {messageId}, callback}: AppAction): Task {
  try {
    const {data} = yield findMessage(messageId);
    const [message] = data;
    yield put({type: types.MESSAGE_RESOLVE_SUCCESSFUL, payload: data});
    if (message && !message.errors) yield call(MessagesDao.updateMessage, message);
  } catch (failure) {
    yield* tellRefusal(types.MESSAGE_RESOLVE_FAILURE)(failure);
  }
  yield call(callback);
}

function* resolveReply({_params: {messageId}, callback}: AppAction): Task {
  let answer;
  try {
    answer = (yield findMessage(messageId)).data[0];
  } catch (failure) {
    if (!failure) return;
    answer = failure;
  }
  yield call(callback, answer);
}

const boardOf = ({_params}: AppAction): string => _params.id;

export function* chatSaga(): Task {
  yield all([
    takeLatest(types.NEWCHAT, newChat),
    takeLatest(types.ACTIVE_BOARD, setActiveBoard),
    takeLatestOfEach(
      types.CHANGE_GROUP_NAME,
      boardOf,
      attempt(reportEnd(rename), showAndTell(types.CHANGE_GROUP_NAME_FAILURE)),
    ),
    takeLatestOfEach(
      types.MUTE_UNMUTE_THREAD,
      boardOf,
      attempt(muteChat, showAndTell(types.MUTE_UNMUTE_THREAD_FAILURE)),
    ),
    takeLatestOfEach(types.STAR_MESSAGE, boardOf, attempt(star, showAndTell(types.STAR_MESSAGE_FAILURE))),
    takeLatest(types.DROPDOWNMESSAGE, attempt(choose, showAndTell(types.DROPDOWNMESSAGE_FAILURE))),
    takeLatestOfEach(
      types.MARK_BOARD_AS_READ,
      ({_params}) => _params.boardId,
      attempt(markRead, tellRefusal(types.MARK_BOARD_AS_READ_FAILURE)),
    ),
    takeLatestOfEach(
      types.MARK_UNREAD_THREAD,
      boardOf,
      attempt(markUnread, showAndTell(types.MARK_UNREAD_THREAD_FAILURE)),
    ),
    takeLatestOfEach(
      types.CLEAR_USER_CHAT_HISTORY,
      ({payload}) => payload.id,
      attempt(reportEnd(clearHistory), showAndTell(types.CLEAR_USER_CHAT_HISTORY_FAILURE)),
    ),
    takeLatestOfEach(
      types.DELETE_USER_CHAT_MESSAGE,
      ({boardId, dbId}) => boardId || dbId,
      attempt(deleteChat, showAndTell(types.DELETE_USER_CHAT_MESSAGE_FAILURE)),
    ),
    takeEvery(
      types.DELETE_THREAD_CHAT_FROM_DB,
      attempt(deleteLocally, tellRefusal(types.DELETE_USER_CHAT_MESSAGE_FAILURE)),
    ),
    takeLatestOfEach(
      types.DELETE_GROUP_CHAT,
      ({boardId}) => boardId,
      attempt(deleteGroup, showAndTell(types.DELETE_GROUP_CHAT_FAILURE)),
    ),
    takeEvery(types.DELETE_USER_FROM_GROUP, takeOut),
    takeEvery(
      types.DELETE_CONVERSATION,
      attempt(deleteConversation, showAndTell(types.DELETE_CONVERSATION_FAILURE)),
    ),
    takeEvery(types.DELETE_MESSAGE_NEW, attempt(deleteForMe, showAndTell(types.DELETE_MESSAGE_FAILURE))),
    takeEvery(
      types.DELETE_MESSAGE_EVERYONE_NEW,
      attempt(deleteForEveryone, showAndTell(types.DELETE_MESSAGE_EVERYONE_FAILURE)),
    ),
    takeLatest(types.SEND_MESSAGE, attempt(sendMessage, tell(types.SEND_MESSAGE_TO_THREAD_FAILURE))),
    takeLatest(types.SET_FORWARD_MESSAGE_ID, passOn(types.SET_FORWARD_MESSAGE_ID_SUCCESSFUL)),
    takeEvery(types.UPDATE_MESSAGE, attempt(updateMessage)),
    takeEvery(types.MESSAGE_RESOLVE, resolveMessage),
    takeEvery(types.REPLY_MSZ_RESOLVE, resolveReply),
  ]);
}
