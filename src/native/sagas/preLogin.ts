import {all, call, put} from 'redux-saga/effects';
import {accountStore, type Authorizations, type Users} from '@/database';
import {actionTypeGroups} from '@/lib/actionTypes';
import {nothing} from '@/lib/empty';
import {HttpMethod, invokeAPICall, type ApiCall} from '@/store/api';
import {createMessageActionTypes} from '@/store/actions/createMessage';
import {loginActionTypes as types} from '@/store/actions/login';
import {takeLatest} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {setInitSyncValue} from '@/store/loginConstants';
import type {Task} from './steps';

const {GET, POST, PUT} = HttpMethod;
type Ask = (payload: any) => ApiCall;
type Failure = {data?: unknown; message?: string} | undefined;

interface Answers {
  success?: string;
  failure?: (refusal: Failure) => AppAction | undefined;
}

const refusedWith = (type: string) => (refusal: Failure) => ({type, payload: refusal?.data});
/** Without any answer there is nothing to tell: the REST client has told the user. */
const failedWith = (type: string) => (refusal: Failure) => refusal && {type, payload: refusal.message};

/** Nobody signs in on a screen that waits for ever. */
const PATIENCE_MS = 20_000;
/** To found a team a second time would be worse than to wait. */
const FOUNDING_PATIENCE_MS = 60_000;

/** Asks the server and tells the one who wanted it: first by the callback, then by an action. */
const callBack = (ask: Ask, {success, failure}: Answers = {}) =>
  function* ({payload, callback}: AppAction): Task {
    let data;
    try {
      ({data} = yield call(invokeAPICall, {timeoutMs: PATIENCE_MS, ...ask(payload)}));
    } catch (refusal: any) {
      yield call(callback, {status: false, data: refusal?.data});
      const action = failure?.(refusal);
      if (action) yield put(action);
      return;
    }
    yield call(callback, {status: true, data});
    if (success) yield put({type: success, payload: data});
  };

/** Stores who has signed in, as far as the server has told, and lets the sign-in screens go on from there. */
function* storeLogin(data: any, emailId: string | undefined, beforeSession?: () => void): Task {
  const {userInfo, authorization: session} = data;
  const user: Users | undefined = userInfo?.id && (yield call(accountStore.insertUserInfo, userInfo));
  if (beforeSession) yield call(beforeSession);
  // Should the app end before the Main screen is there, the next start has to fetch everything.
  if (session) yield call(setInitSyncValue, false);
  const authorization: Authorizations | undefined =
    session && (yield call(accountStore.insertAuthorization, session, user));
  const loginResponse = {...data, emailId};
  yield put({type: actionTypeGroups.ACCOUNT.SUCCESS, user, authorization, loginResponse});
}

const logIn = (ask: Ask, emailOf: (payload: any) => string | undefined, failure: Answers['failure']) =>
  function* ({payload, callback = nothing}: AppAction): Task {
    try {
      const {data} = yield call(invokeAPICall, {timeoutMs: PATIENCE_MS, ...ask(payload)});
      if (!data) throw new Error('The answer is empty.');
      yield* storeLogin(data, emailOf(payload));
      yield call(callback, {status: true});
    } catch (refusal: any) {
      // What the phone can't store is a failure without a word of the server's.
      yield call(callback, {status: false, data: refusal && (refusal.data ?? '')});
      const action = failure?.(refusal);
      if (action) yield put(action);
    }
  };

function* joinAccount({payload, callback}: AppAction): Task {
  const {accountId, session, emailId} = payload;
  let isTold = false;
  try {
    const url = `/api/zv/accounts/${accountId}/join`;
    const {data} = yield call(invokeAPICall, {url, method: POST, session, timeoutMs: PATIENCE_MS});
    if (!data) return callback({status: true, data});
    yield* storeLogin(data, emailId, () => {
      isTold = true;
      callback({status: true, data});
    });
  } catch (refusal: any) {
    if (!isTold) yield call(callback, {status: false, data: refusal?.data});
    yield put({type: types.JOIN_ACCOUNT_FAILURE, payload: refusal?.data});
  }
}

function* findPeople({payload}: AppAction): Task {
  const text = encodeURIComponent(payload?.trim() ?? '');
  const url = `/api/1.1/zv/users/:userId/entities/contacts?q=${text}&rnd=hj7tnv`;
  try {
    const {data} = yield call(invokeAPICall, {url, method: GET});
    yield put({type: createMessageActionTypes.CONTACT_LIST_SUCCESSFUL, payload: data});
  } catch (refusal: any) {
    const action = failedWith(createMessageActionTypes.CONTACT_LIST_FAILURE)(refusal);
    if (action) yield put(action);
  }
}

const signUp = callBack(data => ({url: '/api/zv/open/signup_', method: POST, data}), {
  success: types.SIGNUP_SUCCESSFUL,
  failure: failedWith(types.SIGNUP_FAILURE),
});
const forgotPassword = callBack(data => ({url: '/api/zv/passwordReset', method: POST, data}), {
  success: types.FORGOT_PWD_SUCCESSFUL,
  failure: refusedWith(types.FORGOT_PWD_FAILURE),
});
const resetPassword = callBack(
  // The token comes with the mail. Both go in the body: addresses end up in logs.
  ({token, newPassword}) => ({
    url: '/api/zv/passwordReset',
    method: PUT,
    data: {token, password: newPassword},
  }),
  {success: types.PWD_RESET_SUCCESSFUL, failure: refusedWith(types.PWD_RESET_FAILURE)},
);
const resendLink = callBack(data => ({url: '/api/zv/open/resend', method: POST, data}));

const ssoLogin = logIn(
  data => ({url: '/api/sso/login', method: POST, data}),
  ({emailId}) => emailId,
  failedWith(types.SSO_LOGIN_FAILURE),
);
const passwordLogin = logIn(
  data => ({url: '/api/zv/oAuth/token', method: POST, data}),
  ({username}) => username,
  refusedWith(types.PWD_LOGIN_FAILURE),
);
const accountLogin = logIn(
  ({accountId, session}) => ({url: `/api/zv/accounts/${accountId}/token`, method: GET, session}),
  ({emailId}) => emailId,
  failedWith(types.SSO_LOGIN_FAILURE),
);

const savePreference = callBack(({payload: data, session}) => ({
  url: '/api/zv/accounts/profilepref',
  method: PUT,
  data,
  session,
}));
const createAccount = callBack(({payload: data, session}) => ({
  url: '/api/zv/accounts',
  method: POST,
  timeoutMs: FOUNDING_PATIENCE_MS,
  data,
  session,
}));
const accountStatus = callBack(
  ({accountId}) => ({url: `/api/1.1/zv/public/accounts/${accountId}/status`, method: GET}),
  {success: types.ACC_SETUP_SUCCESSFUL, failure: refusedWith(types.ACC_SETUP_FAILURE)},
);
const acceptInvitation = callBack(({accountId, session}) => ({
  url: `/api/zv/accounts/${accountId}/accept`,
  method: POST,
  session,
}));
const browseAccounts = callBack(({session, isQuiet}) => ({
  url: '/api/zv/users/:userId/browseaccount',
  method: GET,
  session,
  isQuiet,
}));
const setDefaultAccount = callBack(data => ({
  url: '/api/zv/users/:userId/accountpref',
  method: PUT,
  data,
}));
const verifyAccount = callBack(data => ({url: '/api/zv/open/account/verify', method: PUT, data}));

/** What a person does before and while signing in, and with the accounts they belong to. */
export function* pre_loginSaga(): Task {
  yield all([
    takeLatest(types.SIGNUP, signUp),
    takeLatest(types.SSO_LOGIN, ssoLogin),
    takeLatest(types.PWD_LOGIN, passwordLogin),
    takeLatest(types.FORGOT_PWD, forgotPassword),
    takeLatest(types.PWD_RESET, resetPassword),
    takeLatest(types.RESEND_VERIFY_LINK, resendLink),
    takeLatest(types.PROFILE_PREFERENCE, savePreference),
    takeLatest(types.CREATE_ACCOUNT, createAccount),
    takeLatest(types.ACC_SETUP, accountStatus),
    takeLatest(types.CREATE_TOKEN_FOR_ACCOUNT, accountLogin),
    takeLatest(types.JOIN_ACCOUNT, joinAccount),
    takeLatest(types.ACCEPT_INVITED_ACCOUNT, acceptInvitation),
    takeLatest(types.BROWSE_ACCOUNT, browseAccounts),
    takeLatest(types.SET_DEFAULT_ACCOUNT, setDefaultAccount),
    takeLatest(types.VERIFY_ACCOUNT, verifyAccount),
    takeLatest(types.INVITES_LIST, findPeople),
  ]);
}
