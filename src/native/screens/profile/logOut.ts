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
 * Signs the user out, but only after the server has confirmed that it sends no more push messages to this
 * phone. Otherwise the next user of the phone could see them.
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
    // The user stays signed in. But `giveUpPush` has stopped the push messages, so the phone needs a new push
    // token. The Main screen registers it.
    pushEnded.then(renewPush).catch(nothing);
    return;
  }
  signOut();
}
