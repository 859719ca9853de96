import {syncActionTypes as types} from '../actions/sync';
import {createReducer, keepPayload} from '../reducer';

export type SyncState = {
  /** Turns true when the user's world is on the device. */
  syncCompleted?: boolean;
  messageBoards?: any;
  wsBoards?: any;
};

export const sync = createReducer<SyncState>(() => ({}), {
  [types.WS_INITIAL_LOADED]: keepPayload('syncCompleted'),
  [types.GET_INITSYNC_MSG_BOARDS_SUCCESSFUL]: keepPayload('messageBoards'),
  [types.GET_INITSYNC_WS_BOARDS_SUCCESSFUL]: keepPayload('wsBoards'),
});
