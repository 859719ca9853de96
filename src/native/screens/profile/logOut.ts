import {accountStore} from '@/database';
import {nothing} from '@/lib/empty';
import {AnalyticsEvents, dataTrack} from '@/lib/analytics';
import {showToast} from '@/lib/toast';
import {clearBadge, giveUpPush, renewPush} from '@/platform/pushNotifications';
import {signOut} from '@/screens/signin/signOut';
import {homeActions} from '@/store/actions/home';
import type {Outcome} from '@/store/reducer';
import {dispatch} from '@/store/storeRef';

/**
 * Signs out at the user's wish, once the server has promised to send this device nothing more: the next
 * person to use it must not see the messages of this one. Without that promise the user stays signed in.
 */
export async function logOut(): Promise<void> {
  dataTrack(true, accountStore.getUser(), {name: AnalyticsEvents.SuccessFullLogout});
  clearBadge().catch(nothing);
  const pushEnded = giveUpPush().catch(nothing);
  const outcome = await new Promise<Outcome>(
    onEnd => void dispatch(homeActions.unsubscribeForPushNotifications(onEnd)),
  );
  if (outcome !== 'done') {
    showToast('Something went wrong.');
    // Who stays wants to hear of new messages; the Main screen subscribes the new token.
    pushEnded.then(renewPush).catch(nothing);
    return;
  }
  signOut();
}
