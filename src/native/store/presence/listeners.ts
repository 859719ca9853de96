import {useEffect} from 'react';
import type {LiveEvent, PresenceEvent} from '../actions/presence';
import {profileActions} from '../actions/profile';
import type {RootState} from '../rootReducer';
import {dispatch, select, subscribe} from '../storeRef';
import {applyPresenceEvent} from './applyPresenceEvent';

/**
 * Hands over each new record that a part of the state becomes; returns how to stop. It listens to
 * the store, not to renders: two events in one tick make one render, and the first would be lost.
 */
function onNew<T>(selector: (state: RootState) => T | undefined, handle: (value: T) => void) {
  let last = select(selector);
  return subscribe(() => {
    const value = select(selector);
    if (value === last) return;
    last = value;
    if (value) handle(value);
  });
}

function reloadProfile({entity, action}: LiveEvent) {
  if (entity === 'profile' && action === 'update') dispatch(profileActions.getZolvaProfile());
}

export const applyPresenceEvents = () =>
  onNew<PresenceEvent>(state => state.notification.notificationResp, applyPresenceEvent);
export const followLiveUpdates = () =>
  onNew<LiveEvent>(state => state.notification.liveNotificationResp, reloadProfile);

/** Applies the presence events for as long as it is mounted; shows nothing. */
export function SocketNotificationHandler() {
  useEffect(applyPresenceEvents, []);
  return null;
}

/** Keeps the user's profile current for as long as it is mounted; shows nothing. */
export function LiveUpdateListener() {
  useEffect(followLiveUpdates, []);
  return null;
}
