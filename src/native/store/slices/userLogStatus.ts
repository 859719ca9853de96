import {profileActionTypes} from '../actions/profile';
import {userLogActionTypes} from '../actions/userLog';
import {createReducer, keepPayload} from '../reducer';

export type UserLogState = {isUserLoggedIn: boolean; timestamp?: any};

const initial = (): UserLogState => ({isUserLoggedIn: false});

export const userLogStatus = createReducer(initial, {
  [profileActionTypes.REDUX_FLUSH]: initial,
  [userLogActionTypes.USER_LOG_SUCCESSFUL]: keepPayload('isUserLoggedIn'),
  [userLogActionTypes.CHAT_TIMESTAMP_SUCCESSFUL]: keepPayload('timestamp'),
});
