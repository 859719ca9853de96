import {onReachability} from '@/platform/reachability';
import {socketState} from './socketState';

/**
 * Calls `act` whenever requests may work again: when the phone comes online, when the socket connection opens,
 * and after a sync. The phone's own state isn't enough, because in a hotel's Wi-Fi it's online before the user
 * has signed in there. If the phone is online already, also calls `act` at once. Returns a function that
 * removes the listeners.
 */
export function onBackOnline(act: () => void): () => void {
  const stops = [
    onReachability(isOnline => isOnline && act()),
    socketState.onChange(change => change !== 'closed' && act()),
  ];
  return () => stops.forEach(stop => stop());
}
