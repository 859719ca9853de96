import {groupIconActionTypes as types} from '../actions/groupIcon';
import {createReducer, keepPayload} from '../reducer';

/** The server's answer to the last change of a group's picture. */
export type GroupIconState = {groupIconResponse?: {logo?: unknown}};

export const groupIconUpdate = createReducer((): GroupIconState => ({}), {
  [types.GROUP_ICON_UPDATE_SUCCESSFUL]: keepPayload('groupIconResponse'),
});
