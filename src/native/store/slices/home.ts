import {homeActionTypes as types} from '../actions/home';
import {profileActionTypes} from '../actions/profile';
import {createReducer, keepPayload} from '../reducer';

export type HomeState = {
  /** The app-wide loader: off, on, or a text to show with it. */
  showLoader: boolean | string;
  /** The assistant's configuration, which also holds itself under `jwt`. */
  jwt?: any;
  presence?: any;
  thunderBoltResp?: {thunderbolt: any; thunderboltRecents: any};
  skillSuggestion?: any;
  metaDetail?: any;
  contactDetail?: any;
  permissions: any;
  /** The device's push registration; its `token` is what the server subscribes. */
  deviceToken?: any;
  workTimeZone?: any;
  /** The push notification that opened the app, or an empty record once it was followed. */
  pushNotifData?: any;
  status?: any;
};

const initial = (): HomeState => ({showLoader: '', permissions: ''});

export const home = createReducer(initial, {
  [profileActionTypes.REDUX_FLUSH]: initial,
  [types.SHOW_LOADER]: keepPayload('showLoader'),
  [types.JWT_TOKEN_SUCCESSFUL]: keepPayload('jwt'),
  [types.PRESENCE_START_SUCCESSFUL]: keepPayload('presence'),
  [types.GET_HELP_THUNDERBOLT_SUCCESS]: keepPayload('thunderBoltResp'),
  [types.HELP_SKILL_SUGGESTION_SUCCESS]: keepPayload('skillSuggestion'),
  [types.GET_META_DETAIL_SUCCESSFUL]: keepPayload('metaDetail'),
  [types.SET_META_DETAIL_SUCCESSFUL]: keepPayload('metaDetail'),
  [types.RESOLVE_USER_DETAIL_SUCCESSFUL]: keepPayload('contactDetail'),
  [types.APP_PERMISSIONS_SUCCESSFUL]: keepPayload('permissions'),
  [types.SET_DEVICE_TOKEN]: keepPayload('deviceToken'),
  [types.SET_TIME_ZONE_SUCCESSFUL]: keepPayload('workTimeZone'),
  [types.PUSH_NOTIFICATION_DATA]: keepPayload('pushNotifData'),
  [types.PUSH_NOTIFICATIONS_SUBSCRIBE_SUCCESSFUL]: keepPayload('status'),
  [types.PUSH_NOTIFICATIONS_SUBSCRIBE_FAILURE]: keepPayload('status'),
  [types.PUSH_NOTIFICATIONS_UNSUBSCRIBE_SUCCESSFUL]: keepPayload('status'),
  [types.PUSH_NOTIFICATIONS_UNSUBSCRIBE_FAILURE]: keepPayload('status'),
});
