import {loginActionTypes as types} from '../actions/signin';
import {profileActionTypes} from '../actions/profile';
import {responseReducers, type StoredResponses} from '../unused/requests';
import {createReducer, keepPayload} from '../reducer';

export type LoginState = StoredResponses<'login'> & {
  /** The reason why the session has ended. The Main screen shows it and signs the user out. */
  sessionExipryInfo?: string;
};

const initial = (): LoginState => ({});

export const login = createReducer(initial, {
  ...responseReducers('login'),
  [profileActionTypes.REDUX_FLUSH]: initial,
  [types.SESSION_EXPIRED]: keepPayload('sessionExipryInfo'),
});

const loggedOut = (): StoredResponses<'userLogStatus'> => ({isUserLoggedIn: false});

export const userLogStatus = createReducer(loggedOut, {
  ...responseReducers('userLogStatus'),
  [profileActionTypes.REDUX_FLUSH]: loggedOut,
});
