import {groupIconActionTypes as types} from '../actions/groupIcon';
import {createReducer, keepPayload} from '../reducer';

export type GroupIconState = {
  /** The last answer to a change of a chat's picture; a `logo` without `val` means that it has none. */
  groupIconResponse?: {logo?: any; [field: string]: any};
};

export const groupIconUpdate = createReducer<GroupIconState>(() => ({}), {
  [types.GROUP_ICON_UPDATE_SUCCESSFUL]: keepPayload('groupIconResponse'),
});
