import {typesNamed} from '../reducer';

export const languageActionTypes = typesNamed('SELECTED_LANG', 'SELECTED_LANG_SUCCESSFUL');
