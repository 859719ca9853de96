import {typesNamed, type AppAction} from '../reducer';

export const offlineActionTypes = typesNamed(
  'IS_OFFLINE',
  'ADD_TO_OFFLINE_QUEUE',
  'REMOVE_FROM_OFFLINE_QUEUE',
  'TAKE_LAST',
  'TAKE_EVERY',
);
const types = offlineActionTypes;

export const isOfflineAction = (payload: boolean) => ({type: types.IS_OFFLINE, payload});

export const addToOfflineQueue = (action: AppAction, callOnDemand?: boolean) => ({
  type: types.ADD_TO_OFFLINE_QUEUE,
  payload: {offlineId: Date.now(), action, callOnDemand},
});

export const removeFromOfflineQueue = (offlineId: number, callOnDemand?: boolean, type?: string) => ({
  type: types.REMOVE_FROM_OFFLINE_QUEUE,
  payload: {offlineId, callOnDemand, type},
});
