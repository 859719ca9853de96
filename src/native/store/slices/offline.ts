import {offlineActionTypes as types, type QueuedAction} from '../actions/offline';
import {profileActionTypes} from '../actions/profile';
import {createReducer, keepPayload} from '../reducer';

export type OfflineState = {
  isOffline: boolean;
  /** The actions that are sent in this order as soon as the app is online again. */
  actionQueue: QueuedAction[];
  /** The actions that are sent only when a saga asks for them, by action type. */
  onDemandActionQueue: Record<string, QueuedAction[]>;
};

const initial = (): OfflineState => ({isOffline: false, actionQueue: [], onDemandActionQueue: {}});

const without = (queue: QueuedAction[], offlineId: number) =>
  queue.filter(queued => queued.offlineId !== offlineId);

export const offline = createReducer(initial, {
  [profileActionTypes.REDUX_FLUSH]: initial,
  [types.IS_OFFLINE]: keepPayload('isOffline'),
  [types.ADD_TO_OFFLINE_QUEUE]: (state, {payload: {offlineId, action, callOnDemand}}) => {
    const queued = {offlineId, action};
    if (!callOnDemand) return {...state, actionQueue: [...state.actionQueue, queued]};
    const {onDemandActionQueue: onDemand} = state;
    const ofType = [...(onDemand[action.type] ?? []), queued];
    return {...state, onDemandActionQueue: {...onDemand, [action.type]: ofType}};
  },
  [types.RESTORE_OFFLINE_QUEUE]: (state, {payload}) => ({
    ...state,
    actionQueue: [...payload, ...state.actionQueue],
  }),
  [types.REMOVE_FROM_OFFLINE_QUEUE]: (state, {payload: {offlineId, callOnDemand, type}}) => {
    if (!callOnDemand) return {...state, actionQueue: without(state.actionQueue, offlineId)};
    const {onDemandActionQueue: onDemand} = state;
    if (!onDemand[type]) return state;
    return {...state, onDemandActionQueue: {...onDemand, [type]: without(onDemand[type], offlineId)}};
  },
});
