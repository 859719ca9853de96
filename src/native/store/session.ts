import {openDrafts} from '@/database/operations/unsent';
import {clearCookies} from '@/platform/cookies';
import {clearDeliveredNotifications} from '@/platform/pushNotifications';
import {profileActions} from './actions/profile';
import {BotClientService} from './assistant/BotClientService';
import {PresenceSocket} from './presence/PresenceSocket';
import {STORE_RESET} from './reducer';
import {dispatch} from './storeRef';

/**
 * Call this when the user signs out, and before another account becomes the current one. It closes the socket
 * connections, cancels a running sync, and removes the user's data from the store and the notification area.
 * It also deletes all cookies.
 */
export function endSession() {
  PresenceSocket.endSession();
  BotClientService.endSession();
  dispatch(profileActions.reduxFlush());
  dispatch({type: STORE_RESET});
  openDrafts.clear(); // otherwise a text that is still being stored would become a draft of the next user
  clearCookies();
  void clearDeliveredNotifications();
}
