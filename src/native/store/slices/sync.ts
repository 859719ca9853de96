import {syncActionTypes as types} from '../actions/sync';
import {createReducer, keepPayload} from '../reducer';

export type SyncState = {
  /** Turns true when a sync has stored the user's data. */
  syncCompleted?: boolean;
};

export const sync = createReducer((): SyncState => ({}), {
  [types.WS_INITIAL_LOADED]: keepPayload('syncCompleted'),
});
