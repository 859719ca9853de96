import {typesNamed, type AppAction, type OnEnd} from '../reducer';

export const offlineActionTypes = typesNamed(
  'IS_OFFLINE',
  'ADD_TO_OFFLINE_QUEUE',
  'REMOVE_FROM_OFFLINE_QUEUE',
);
const types = offlineActionTypes;

/** An action that waits for a connection. */
export interface QueuedAction {
  /** When it was queued, in epoch milliseconds; no two have the same. */
  offlineId: number;
  action: AppAction;
}

/** Online again, the app first sends what waits; `onEnd` hears when all of that has its answer, or has got none. */
export const isOfflineAction = (payload: boolean, onEnd?: OnEnd) => ({
  type: types.IS_OFFLINE,
  payload,
  onEnd,
});

/** What is queued with `callOnDemand` waits until a task asks for it. */
export const addToOfflineQueue = (entry: QueuedAction, callOnDemand = false) => ({
  type: types.ADD_TO_OFFLINE_QUEUE,
  payload: {...entry, callOnDemand},
});
/** What was queued on demand is found by the `type` of its action. */
export const removeFromOfflineQueue = (offlineId: number, callOnDemand = false, type?: string) => ({
  type: types.REMOVE_FROM_OFFLINE_QUEUE,
  payload: {offlineId, callOnDemand, type},
});
