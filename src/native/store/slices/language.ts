import {languageActionTypes} from '../actions/language';
import {profileActionTypes} from '../actions/profile';
import {createReducer, keepPayload} from '../reducer';

export type LanguageState = {selectedLang: string};

const initial = (): LanguageState => ({selectedLang: 'en'});

export const language = createReducer(initial, {
  [profileActionTypes.REDUX_FLUSH]: initial,
  [languageActionTypes.SELECTED_LANG_SUCCESSFUL]: keepPayload('selectedLang'),
});
