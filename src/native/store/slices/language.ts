import {profileActionTypes} from '../actions/profile';
import {answersTo} from '../unused/requests';
import {createReducer} from '../reducer';

const initial = () => ({selectedLang: 'en'});

export const language = createReducer(initial, {
  ...answersTo('language'),
  [profileActionTypes.REDUX_FLUSH]: initial,
});
