import {profileActionTypes} from '../actions/profile';
import {answersTo, type Answers} from '../unused/requests';
import {createReducer} from '../reducer';

const initial = (): Answers<'userLogStatus'> => ({isUserLoggedIn: false});

export const userLogStatus = createReducer(initial, {
  ...answersTo('userLogStatus'),
  [profileActionTypes.REDUX_FLUSH]: initial,
});
