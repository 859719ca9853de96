import {profileActionTypes} from '../actions/profile';
import {responseReducers} from '../unused/requests';
import {createReducer} from '../reducer';

const initial = () => ({selectedLang: 'en'});

export const language = createReducer(initial, {
  ...responseReducers('language'),
  [profileActionTypes.REDUX_FLUSH]: initial,
});
