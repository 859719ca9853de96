import {syncActionTypes as types} from '../actions/sync';
import {createReducer, keepPayload} from '../reducer';

export type SyncState = {
  /** Turns true when the user's data can be shown: after the first sync, or at the end of a later one. */
  syncCompleted?: boolean;
};

export const sync = createReducer((): SyncState => ({}), {
  [types.WS_INITIAL_LOADED]: keepPayload('syncCompleted'),
});
