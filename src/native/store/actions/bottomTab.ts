import {typesNamed} from '../reducer';

export const bottomTabActionTypes = typesNamed('SET_UNSELECTED_ROUTES', 'SET_SELECTED_ROUTES');
