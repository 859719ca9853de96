import {nothing} from '@/lib/empty';
import {typesNamed} from '../reducer';

export const homeActionTypes = {
  ...typesNamed(
    'DEFAULT',
    'JWT_TOKEN',
    'JWT_TOKEN_SUCCESSFUL',
    'JWT_TOKEN_FAILURE',
    'PRESENCE_START',
    'PRESENCE_START_SUCCESSFUL',
    'PRESENCE_START_FAILURE',
    'GET_HELP_THUNDERBOLT',
    'GET_HELP_THUNDERBOLT_SUCCESS',
    'GET_HELP_THUNDERBOLT_FAILURE',
    'HELP_SKILL_SUGGESTION',
    'HELP_SKILL_SUGGESTION_SUCCESS',
    'HELP_SKILL_SUGGESTION_FAILURE',
    'SHOW_LOADER',
    'GET_META_DETAIL',
    'GET_META_DETAIL_SUCCESSFUL',
    'GET_META_DETAIL_FAILURE',
    'SET_STARRED_OBJECTS',
    'SET_META_DETAIL',
    'SET_META_DETAIL_SUCCESSFUL',
    'SET_META_DETAIL_FAILURE',
    'SET_TIME_ZONE',
    'SET_TIME_ZONE_SUCCESSFUL',
    'SET_TIME_ZONE_FAILURE',
    'RESOLVE_USER_DETAIL',
    'RESOLVE_USER_DETAIL_SUCCESSFUL',
    'RESOLVE_USER_DETAIL_FAILURE',
    'APP_PERMISSIONS',
    'APP_PERMISSIONS_SUCCESSFUL',
    'APP_PERMISSIONS_FAILURE',
    'GET_DEVICE_TOKEN',
    'SET_DEVICE_TOKEN',
    'PUSH_NOTIFICATIONS_SUBSCRIBE',
    'PUSH_NOTIFICATIONS_SUBSCRIBE_SUCCESSFUL',
    'PUSH_NOTIFICATIONS_SUBSCRIBE_FAILURE',
    'PUSH_NOTIFICATIONS_UNSUBSCRIBE',
    'PUSH_NOTIFICATIONS_UNSUBSCRIBE_SUCCESSFUL',
    'PUSH_NOTIFICATIONS_UNSUBSCRIBE_FAILURE',
    'PUSH_NOTIFICATION_DATA',
    'PUSH_NOTIFICATION_DATA_SUCCESS',
    'CANNY_ACTION',
  ),
  GET_UNFOR_URL: 'GET_UNFOR_URL_FROM_API',
} as const;
const types = homeActionTypes;

export const homeActions = {
  getJWTToken: () => ({type: types.JWT_TOKEN}),
  presenceStart: () => ({type: types.PRESENCE_START}),
  getHelpThunderbolt: () => ({type: types.GET_HELP_THUNDERBOLT}),
  helpSkillSuggestion: () => ({type: types.HELP_SKILL_SUGGESTION}),
  getMetaDetail: (_params?: {metaLMod: string}) => ({type: types.GET_META_DETAIL, _params}),
  setMetaDetail: (_params: any) => ({type: types.SET_META_DETAIL, _params}),
  setTimeZone: (_params: {workTimeZone: string}) => ({type: types.SET_TIME_ZONE, _params}),
  resolveUser: (_params: any) => ({type: types.RESOLVE_USER_DETAIL, _params}),
  getAppPermissions: () => ({type: types.APP_PERMISSIONS}),
  getCannyUrlForType: (
    _params: {type: 'featurerequest' | 'bugs'},
    isSuccessCanny: (found: boolean, link?: {url: string}) => void = nothing,
  ) => ({type: types.CANNY_ACTION, _params, isSuccessCanny}),
  subscribeForPushNotifications: (_params: {
    sToken: string;
    osType: 'iphone' | 'android';
    appType: 'zolva';
  }) => ({type: types.PUSH_NOTIFICATIONS_SUBSCRIBE, _params}),
  unsubscribeForPushNotifications: () => ({type: types.PUSH_NOTIFICATIONS_UNSUBSCRIBE}),
  getUnForURL: (payload: {url: string}, cb: (unfurled: any) => void = nothing) => ({
    type: types.GET_UNFOR_URL,
    payload,
    cb,
  }),
  pushNotifData: (payload: any) => ({type: types.PUSH_NOTIFICATION_DATA, payload}),
  setDeviceToken: (payload: any) => ({type: types.SET_DEVICE_TOKEN, payload}),
};

/** The app-wide loader: on, off, or on with a text such as "Creating Workspace...". */
export const showLoader = (payload: boolean | string) => ({type: types.SHOW_LOADER, payload});
