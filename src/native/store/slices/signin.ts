import {loginActionTypes as types} from '../actions/signin';
import {profileActionTypes} from '../actions/profile';
import {answersTo, type Answers} from '../unused/requests';
import {createReducer, keepPayload} from '../reducer';

export type LoginState = Answers<'login'> & {
  /** The reason why the session has ended. The Main screen shows it and signs the user out. */
  sessionExipryInfo?: string;
};

const initial = (): LoginState => ({});

export const login = createReducer(initial, {
  ...answersTo('login'),
  [profileActionTypes.REDUX_FLUSH]: initial,
  [types.SESSION_EXPIRED]: keepPayload('sessionExipryInfo'),
});

const loggedOut = (): Answers<'userLogStatus'> => ({isUserLoggedIn: false});

export const userLogStatus = createReducer(loggedOut, {
  ...answersTo('userLogStatus'),
  [profileActionTypes.REDUX_FLUSH]: loggedOut,
});
