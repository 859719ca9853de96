import {all, call, put} from 'redux-saga/effects';
import {SyncDao} from '@/database/operations';
import {appSettings} from '@/platform/serverConfig';
import {homeActionTypes as types} from '@/store/actions/home';
import {fetchSdkConfig} from '@/store/assistant/config';
import {takeEvery, takeLatest} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {USER, attempt, keepAnswer, server, showRefusal, tell, type Task} from './steps';

const PHRASES = `${USER}/zolva/phrases?help=true`;
const TRIGGER_PHRASES = `${USER}/skills/triggerphrase`;
const SUBSCRIPTION = '/api/1.1/users/:userId/notifications/push/subscribe';

/** For `attempt`: tells only that it failed. */
const failed = (type: string) =>
  function* (): Task {
    yield put({type});
  };

function* zoneRefused(failure: any): Task {
  yield* showRefusal(failure);
  yield put({type: types.SET_TIME_ZONE_FAILURE});
}

function* getJWTToken(): Task {
  yield call(fetchSdkConfig);
}

function* getHelpThunderbolt(): Task {
  const [{data: thunderbolt}, {data: triggers}] = yield all([
    server.get(PHRASES),
    server.get(TRIGGER_PHRASES),
  ]);
  const resources: {id: string}[] = (triggers && thunderbolt?.help?.resources) || [];
  const thunderboltRecents = resources.findLast(({id}) => id === 'recents') ?? {};
  yield put({type: types.GET_HELP_THUNDERBOLT_SUCCESS, payload: {thunderbolt, thunderboltRecents}});
}

function* getMetaDetail({_params}: AppAction): Task {
  const since = _params ? `?delta=true&since=${_params.metaLMod}` : '';
  let response;
  try {
    response = yield server.get(`${USER}/metasearch${since}`);
    yield call(SyncDao.processMetasearch, {objects: response.data});
    yield put({type: types.GET_META_DETAIL_SUCCESSFUL, payload: response.data});
  } catch {
    yield put({type: types.GET_META_DETAIL_FAILURE, payload: response});
  }
}

function* setMetaDetail({_params}: AppAction): Task {
  yield put({type: types.SET_META_DETAIL_SUCCESSFUL, payload: _params});
}

function* getCannyUrl({_params, isSuccessCanny}: AppAction): Task {
  const board = appSettings.feedbackBoard + _params.type;
  try {
    const {data} = yield server.get(`api/1.1/sso/idprovider/canny?redirect=${board}`);
    if (data) yield call(isSuccessCanny, true, data);
  } catch (failure) {
    yield call(isSuccessCanny, false);
    yield* showRefusal(failure);
  }
}

function* unsubscribeForPush(): Task {
  yield server.delete(SUBSCRIPTION);
}

/** A link without a preview stays a plain link. */
function* unfurl({payload, cb}: AppAction): Task {
  const {data} = yield server.post(`${USER}/unfurl`, payload);
  yield call(cb, data);
}

const presenceStart = keepAnswer(types.PRESENCE_START_SUCCESSFUL, () =>
  server.post('/api/1.1/presence/start'),
);
const helpSkillSuggestion = keepAnswer(types.HELP_SKILL_SUGGESTION_SUCCESS, () =>
  server.get(TRIGGER_PHRASES),
);
const setTimeZone = keepAnswer(types.SET_TIME_ZONE_SUCCESSFUL, ({_params}) =>
  server.put(`${USER}/profile`, _params),
);
const resolveUser = keepAnswer(types.RESOLVE_USER_DETAIL_SUCCESSFUL, ({_params}) =>
  server.post('/api/_resolve/user', _params),
);
const getAppPermissions = keepAnswer(types.APP_PERMISSIONS_SUCCESSFUL, () =>
  server.get(`${USER}/AppControlPermissions`),
);
const subscribeForPush = keepAnswer(types.PUSH_NOTIFICATIONS_SUBSCRIBE_SUCCESSFUL, ({_params}) =>
  server.post(SUBSCRIPTION, _params),
);

export function* homeSaga(): Task {
  yield all([
    takeLatest(types.JWT_TOKEN, attempt(getJWTToken, tell(types.JWT_TOKEN_FAILURE))),
    takeLatest(types.PRESENCE_START, attempt(presenceStart, failed(types.PRESENCE_START_FAILURE))),
    takeLatest(
      types.GET_HELP_THUNDERBOLT,
      attempt(getHelpThunderbolt, tell(types.GET_HELP_THUNDERBOLT_FAILURE)),
    ),
    takeLatest(
      types.HELP_SKILL_SUGGESTION,
      attempt(helpSkillSuggestion, tell(types.HELP_SKILL_SUGGESTION_FAILURE)),
    ),
    takeLatest(types.GET_META_DETAIL, getMetaDetail),
    takeLatest(types.SET_META_DETAIL, setMetaDetail),
    takeLatest(types.SET_TIME_ZONE, attempt(setTimeZone, zoneRefused)),
    takeLatest(types.RESOLVE_USER_DETAIL, attempt(resolveUser, failed(types.RESOLVE_USER_DETAIL_FAILURE))),
    takeLatest(types.APP_PERMISSIONS, attempt(getAppPermissions, tell(types.APP_PERMISSIONS_FAILURE))),
    takeLatest(types.CANNY_ACTION, getCannyUrl),
    takeLatest(
      types.PUSH_NOTIFICATIONS_SUBSCRIBE,
      attempt(subscribeForPush, tell(types.PUSH_NOTIFICATIONS_SUBSCRIBE_FAILURE)),
    ),
    takeLatest(
      types.PUSH_NOTIFICATIONS_UNSUBSCRIBE,
      attempt(unsubscribeForPush, tell(types.PUSH_NOTIFICATIONS_UNSUBSCRIBE_FAILURE)),
    ),
    takeEvery(types.GET_UNFOR_URL, attempt(unfurl)),
  ]);
}
