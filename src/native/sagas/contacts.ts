import {all, spawn} from 'redux-saga/effects';
import {ContactsDao} from '@/database/operations';
import {type createMessageActions, createMessageActionTypes as types} from '@/store/actions/createMessage';
import {put, takeLatest} from '@/store/effects';
import type {Of} from '@/store/reducer';
import {USER, attempt, keep, server, type Task} from './steps';

// The servers know each client by a fixed mark.
const MARK = 'rnd=kd0oap';

function* findPeople({payload: text = ''}: Of<typeof createMessageActions.getContactList>): Task {
  const {data} = yield server.get(`${USER}/entities/contacts?q=${encodeURIComponent(text.trim())}&${MARK}`);
  yield spawn(keep, ContactsDao.updateContacts, data);
  yield put({type: types.CONTACT_LIST_SUCCESSFUL, payload: data});
}

function* getRecent(): Task {
  const {data} = yield server.get(`${USER}/contacts/recent?${MARK}`);
  const people: any[] = data ? data.contacts : [];
  const payload = people.filter(({_id}) => _id).map(person => ({...person, id: person._id, type: 'recent'}));
  yield put({type: types.RECENT_CONTACT_LIST_SUCCESSFUL, payload});
}

function* choosePeople({contacts}: Of<typeof createMessageActions.selectedContactList>): Task {
  yield put({type: types.SELECTED_CONTACT_LIST_SUCCESSFUL, payload: contacts});
}

export function* createMessageSaga(): Task {
  yield all([
    takeLatest(types.CONTACT_LIST, attempt(findPeople)),
    takeLatest(types.RECENT_CONTACT_LIST, attempt(getRecent)),
    takeLatest(types.SELECTED_CONTACT_LIST, choosePeople),
  ]);
}
