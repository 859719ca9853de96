import {loginActionTypes as types} from '../actions/login';
import {profileActionTypes} from '../actions/profile';
import {createReducer, keepPayload} from '../reducer';

export type LoginState = {
  /** Outlives a reset of the store, to greet the same person again. */
  emailId: string;
  user?: any;
  currentUser?: any;
  passwordLoginUser?: any;
  resetPwd?: any;
  signup?: any;
  /** Why the session ended; the Main screen shows it and signs out. */
  sessionExipryInfo?: string;
};

export const login = createReducer<LoginState>(() => ({emailId: ''}), {
  [profileActionTypes.REDUX_FLUSH]: ({currentUser}) => ({emailId: currentUser?.userInfo?.emailId ?? ''}),
  [types.LOGIN_SUCCESSFUL]: keepPayload('user'),
  [types.LOGIN_FAILURE]: state => ({...state, user: undefined}),
  [types.SSO_LOGIN_SUCCESSFUL]: keepPayload('currentUser'),
  [types.SSO_LOGIN_FAILURE]: state => ({...state, currentUser: undefined}),
  [types.PWD_LOGIN_SUCCESSFUL]: keepPayload('passwordLoginUser'),
  [types.PWD_LOGIN_FAILURE]: keepPayload('passwordLoginUser'),
  [types.PWD_RESET_SUCCESSFUL]: keepPayload('passwordLoginUser'),
  [types.PWD_RESET_FAILURE]: keepPayload('resetPwd'),
  [types.SESSION_EXPIRED]: keepPayload('sessionExipryInfo'),
  [types.SIGNUP_SUCCESSFUL]: keepPayload('signup'),
  [types.SIGNUP_FAILURE]: keepPayload('signup'),
});
