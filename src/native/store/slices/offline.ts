import {offlineActionTypes as types} from '../actions/offline';
import {profileActionTypes} from '../actions/profile';
import {createReducer, keepPayload, type AppAction} from '../reducer';

export type QueuedAction = {offlineId: number; action: AppAction};
export type OfflineState = {
  isOffline: boolean;
  /** Put again, in this order, when the app is back online. */
  actionQueue: QueuedAction[];
  /** By action type, for the task that asks for them. */
  onDemandActionQueue: Record<string, QueuedAction[]>;
};

const initial = (): OfflineState => ({isOffline: false, actionQueue: [], onDemandActionQueue: {}});

/** Entries queued in the same millisecond share their id; the last of them goes. */
function withoutLast(queue: QueuedAction[], offlineId: number) {
  const index = queue.map(entry => entry.offlineId).lastIndexOf(offlineId);
  return index < 0 ? queue : queue.filter((_, at) => at !== index);
}

export const offline = createReducer(initial, {
  [profileActionTypes.REDUX_FLUSH]: initial,
  [types.IS_OFFLINE]: keepPayload('isOffline'),
  [types.ADD_TO_OFFLINE_QUEUE]: (state, {payload: {offlineId, action, callOnDemand}}) => {
    const entry = {offlineId, action};
    if (!callOnDemand) return {...state, actionQueue: [...state.actionQueue, entry]};
    const queue = state.onDemandActionQueue[action.type] ?? [];
    return {
      ...state,
      onDemandActionQueue: {...state.onDemandActionQueue, [action.type]: [...queue, entry]},
    };
  },
  [types.REMOVE_FROM_OFFLINE_QUEUE]: (state, {payload: {offlineId, callOnDemand, type}}) => {
    if (!callOnDemand) return {...state, actionQueue: withoutLast(state.actionQueue, offlineId)};
    const queue = type && state.onDemandActionQueue[type];
    if (!queue) return state;
    return {
      ...state,
      onDemandActionQueue: {...state.onDemandActionQueue, [type]: withoutLast(queue, offlineId)},
    };
  },
});
