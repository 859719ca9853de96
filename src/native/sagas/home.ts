import {all, call, put} from 'redux-saga/effects';
import {SyncDao} from '@/database/operations';
import {appSettings} from '@/platform/serverConfig';
import {homeActionTypes as types} from '@/store/actions/home';
import {HttpMethod, invokeAPICall, type ApiCall} from '@/store/api';
import {takeEvery, takeLatest} from '@/store/effects';
import type {AppAction} from '@/store/reducer';
import {USER, putMessage, type Task} from './steps';

const PHRASES: ApiCall = {url: `${USER}/zolva/phrases?help=true`, method: HttpMethod.GET};
const TRIGGER_PHRASES: ApiCall = {url: `${USER}/skills/triggerphrase`, method: HttpMethod.GET};
const SUBSCRIPTION = '/api/1.1/users/:userId/notifications/push/subscribe';

function* getJWTToken(): Task {
  try {
    const {data} = yield call(invokeAPICall, {url: `${USER}/sdk/config`, method: HttpMethod.GET});
    yield put({type: types.JWT_TOKEN_SUCCESSFUL, payload: {...data, jwt: data}});
  } catch (failure) {
    yield* putMessage(types.JWT_TOKEN_FAILURE, failure);
  }
}

function* presenceStart(): Task {
  try {
    const {data} = yield call(invokeAPICall, {url: '/api/1.1/presence/start', method: HttpMethod.POST});
    yield put({type: types.PRESENCE_START_SUCCESSFUL, payload: data});
  } catch {
    yield put({type: types.PRESENCE_START_FAILURE});
  }
}

function* getHelpThunderbolt(): Task {
  try {
    const [{data: thunderbolt}, {data: triggers}] = yield all([
      call(invokeAPICall, PHRASES),
      call(invokeAPICall, TRIGGER_PHRASES),
    ]);
    const resources: {id: string}[] = (triggers && thunderbolt?.help?.resources) || [];
    const thunderboltRecents = resources.filter(({id}) => id === 'recents').pop() ?? {};
    yield put({type: types.GET_HELP_THUNDERBOLT_SUCCESS, payload: {thunderbolt, thunderboltRecents}});
  } catch (failure) {
    yield* putMessage(types.GET_HELP_THUNDERBOLT_FAILURE, failure);
  }
}

function* helpSkillSuggestion(): Task {
  try {
    const {data} = yield call(invokeAPICall, TRIGGER_PHRASES);
    yield put({type: types.HELP_SKILL_SUGGESTION_SUCCESS, payload: data});
  } catch (failure) {
    yield* putMessage(types.HELP_SKILL_SUGGESTION_FAILURE, failure);
  }
}

function* getMetaDetail({_params}: AppAction): Task {
  const since = _params ? `?delta=true&since=${_params.metaLMod}` : '';
  let response;
  try {
    response = yield call(invokeAPICall, {url: `${USER}/metasearch${since}`, method: HttpMethod.GET});
    yield call(SyncDao.processMetasearch, {objects: response.data});
    yield put({type: types.GET_META_DETAIL_SUCCESSFUL, payload: response.data});
  } catch {
    yield put({type: types.GET_META_DETAIL_FAILURE, payload: response});
  }
}

function* setMetaDetail({_params}: AppAction): Task {
  yield put({type: types.SET_META_DETAIL_SUCCESSFUL, payload: _params});
}

function* setTimeZone({_params}: AppAction): Task {
  try {
    const {data} = yield call(invokeAPICall, {
      url: `${USER}/profile`,
      method: HttpMethod.PUT,
      data: _params,
    });
    yield put({type: types.SET_TIME_ZONE_SUCCESSFUL, payload: data});
  } catch {
    yield put({type: types.SET_TIME_ZONE_FAILURE});
  }
}

function* resolveUser({_params}: AppAction): Task {
  try {
    const {data} = yield call(invokeAPICall, {
      url: '/api/_resolve/user',
      method: HttpMethod.POST,
      data: _params,
    });
    yield put({type: types.RESOLVE_USER_DETAIL_SUCCESSFUL, payload: data});
  } catch {
    yield put({type: types.RESOLVE_USER_DETAIL_FAILURE});
  }
}

function* getAppPermissions(): Task {
  try {
    const {data} = yield call(invokeAPICall, {
      url: `${USER}/AppControlPermissions`,
      method: HttpMethod.GET,
    });
    yield put({type: types.APP_PERMISSIONS_SUCCESSFUL, payload: data});
  } catch (failure) {
    yield* putMessage(types.APP_PERMISSIONS_FAILURE, failure);
  }
}

function* getCannyUrl({_params, isSuccessCanny}: AppAction): Task {
  try {
    const {data} = yield call(invokeAPICall, {
      url: `api/1.1/sso/idprovider/canny?redirect=${appSettings.feedbackBoard}${_params.type}`,
      method: HttpMethod.GET,
    });
    if (data) yield call(isSuccessCanny, true, data);
  } catch {
    yield call(isSuccessCanny, false);
  }
}

function* subscribeForPush({_params}: AppAction): Task {
  try {
    const {data} = yield call(invokeAPICall, {url: SUBSCRIPTION, method: HttpMethod.POST, data: _params});
    yield put({type: types.PUSH_NOTIFICATIONS_SUBSCRIBE_SUCCESSFUL, payload: data});
  } catch (failure) {
    yield* putMessage(types.PUSH_NOTIFICATIONS_SUBSCRIBE_FAILURE, failure);
  }
}

function* unsubscribeForPush(): Task {
  try {
    yield call(invokeAPICall, {url: SUBSCRIPTION, method: HttpMethod.DELETE});
  } catch (failure) {
    yield* putMessage(types.PUSH_NOTIFICATIONS_UNSUBSCRIBE_FAILURE, failure);
  }
}

function* unfurl({payload, cb}: AppAction): Task {
  try {
    const {data} = yield call(invokeAPICall, {
      url: `${USER}/unfurl`,
      method: HttpMethod.POST,
      data: payload,
    });
    yield call(cb, data);
  } catch {
    // A link without a preview stays a plain link.
  }
}

export function* homeSaga(): Task {
  yield all([
    takeLatest(types.JWT_TOKEN, getJWTToken),
    takeLatest(types.PRESENCE_START, presenceStart),
    takeLatest(types.GET_HELP_THUNDERBOLT, getHelpThunderbolt),
    takeLatest(types.HELP_SKILL_SUGGESTION, helpSkillSuggestion),
    takeLatest(types.GET_META_DETAIL, getMetaDetail),
    takeLatest(types.SET_META_DETAIL, setMetaDetail),
    takeLatest(types.SET_TIME_ZONE, setTimeZone),
    takeLatest(types.RESOLVE_USER_DETAIL, resolveUser),
    takeLatest(types.APP_PERMISSIONS, getAppPermissions),
    takeLatest(types.CANNY_ACTION, getCannyUrl),
    takeLatest(types.PUSH_NOTIFICATIONS_SUBSCRIBE, subscribeForPush),
    takeLatest(types.PUSH_NOTIFICATIONS_UNSUBSCRIBE, unsubscribeForPush),
    takeEvery(types.GET_UNFOR_URL, unfurl),
  ]);
}
