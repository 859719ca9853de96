import {clearDeliveredNotifications} from '@/platform/pushNotifications';
import {profileActions} from './actions/profile';
import {BotClientService} from './assistant/BotClientService';
import {PresenceSocket} from './presence/PresenceSocket';
import {STORE_RESET} from './reducer';
import {dispatch} from './storeRef';

/**
 * To be called at sign-out and before another account becomes the current one: closes the live links,
 * ends a running sync, and empties the store and the phone's tray, so that the next user starts with nothing of the
 * last.
 */
export function endSession() {
  PresenceSocket.endSession();
  BotClientService.endSession();
  dispatch(profileActions.reduxFlush());
  dispatch({type: STORE_RESET});
  void clearDeliveredNotifications();
}
