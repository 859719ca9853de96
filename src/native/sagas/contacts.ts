import {all, call, put, spawn} from 'redux-saga/effects';
import {ContactsDao} from '@/database/operations';
import {createMessageActionTypes as types} from '@/store/actions/createMessage';
import {takeLatest} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {BOARDS, findChat} from './boardChanges';
import {USER, attempt, keep, keepAnswer, server, tell, type Task} from './steps';

// The servers know each client by a fixed mark.
const MARK = 'rnd=kd0oap';

function* findPeople({payload: text = ''}: AppAction): Task {
  const {data} = yield server.get(`${USER}/entities/contacts?q=${encodeURIComponent(text.trim())}&${MARK}`);
  yield spawn(keep, ContactsDao.updateContacts, data);
  yield put({type: types.CONTACT_LIST_SUCCESSFUL, payload: data});
}

const getFavourites = keepAnswer(types.FAVOURITE_CONTACT_LIST_SUCCESSFUL, () =>
  server.get(`${USER}/contacts/favourites?${MARK}`),
);

function* getRecent(): Task {
  const {data} = yield server.get(`${USER}/contacts/recent?${MARK}`);
  const people: any[] = data ? data.contacts : [];
  const payload = people.filter(({_id}) => _id).map(person => ({...person, id: person._id, type: 'recent'}));
  yield put({type: types.RECENT_CONTACT_LIST_SUCCESSFUL, payload});
}

/** Looks for the chat with one person. */
function* findThread({contact, onSuccessCB}: AppAction): Task {
  const found = yield* findChat(contact);
  if (found.id) yield* attempt(openThread)({id: found.id, onSuccessCB});
  else if (!found.threadId) {
    yield put({type: types.THREAD_FIND_SUCCESSFUL, payload: {messages: [], thread: ''}});
  }
}
function* openThread({id, onSuccessCB}: any): Task {
  const {data: thread} = yield server.get(`${BOARDS}/${id}`);
  yield put({type: types.THREAD_FIND_SUCCESSFUL, payload: {thread}});
  yield call(onSuccessCB, types.THREAD_FIND_SUCCESSFUL);
}

/** What the pickers hand over to each other: request -> the field that carries it. */
const SHARED = {
  SELECTED_CONTACT_LIST: 'contacts',
  GROUP_NAME: 'grpName',
  DRAFT_ARRAY: 'draftArray',
  CURRENT_DRAFT_ID: 'draftId',
} as const;

const share = (type: keyof typeof SHARED) =>
  takeLatest(
    types[type],
    attempt(
      function* (action) {
        yield put({type: types[`${type}_SUCCESSFUL`], payload: action[SHARED[type]]});
      },
      tell(types[`${type}_FAILURE`]),
    ),
  );

export function* createMessageSaga(): Task {
  yield all([
    takeLatest(types.CONTACT_LIST, attempt(findPeople, tell(types.CONTACT_LIST_FAILURE))),
    takeLatest(
      types.FAVOURITE_CONTACT_LIST,
      attempt(getFavourites, tell(types.FAVOURITE_CONTACT_LIST_FAILURE)),
    ),
    takeLatest(types.RECENT_CONTACT_LIST, attempt(getRecent, tell(types.RECENT_CONTACT_LIST_FAILURE))),
    takeLatest(types.THREAD_FIND, attempt(findThread, tell(types.THREAD_FIND_FAILURE))),
    ...(Object.keys(SHARED) as (keyof typeof SHARED)[]).map(share),
  ]);
}
