import {typesNamed, type AppAction, type OnEnd} from '../reducer';

export const offlineActionTypes = typesNamed(
  'IS_OFFLINE',
  'ADD_TO_OFFLINE_QUEUE',
  'RESTORE_OFFLINE_QUEUE',
  'REMOVE_FROM_OFFLINE_QUEUE',
);
const types = offlineActionTypes;

/** An action that waits until the app is online. */
export interface QueuedAction {
  /** The time when the action was queued, in epoch milliseconds. It's unique, so it also serves as an id. */
  offlineId: number;
  action: AppAction;
}

/**
 * Reports whether the app is offline. When it's online again, the queued actions are sent, and `onEnd` is
 * called when all of them have ended.
 */
export const isOfflineAction = (payload: boolean, onEnd?: OnEnd) => ({
  type: types.IS_OFFLINE,
  payload,
  onEnd,
});

/**
 * Adds an action to the queue. With `callOnDemand`, it isn't sent automatically, but waits until a saga asks
 * for it.
 */
export const addToOfflineQueue = (entry: QueuedAction, callOnDemand = false) => ({
  type: types.ADD_TO_OFFLINE_QUEUE,
  payload: {...entry, callOnDemand},
});
/** Puts stored actions before those that are already in the queue, because they are older. */
export const restoreOfflineQueue = (payload: QueuedAction[]) => ({
  type: types.RESTORE_OFFLINE_QUEUE,
  payload,
});
/** Removes an action from the queue. If it was added with `callOnDemand`, pass its `type`, too. */
export const removeFromOfflineQueue = (offlineId: number, callOnDemand = false, type?: string) => ({
  type: types.REMOVE_FROM_OFFLINE_QUEUE,
  payload: {offlineId, callOnDemand, type},
});
