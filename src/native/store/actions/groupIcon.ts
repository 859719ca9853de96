import {typesNamed} from '../reducer';

export const groupIconActionTypes = typesNamed(
  'GROUP_ICON_UPDATE',
  'GROUP_ICON_UPDATE_SUCCESSFUL',
  'GROUP_ICON_UPDATE_FAILURE',
);
