import {openAlone} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {homeActions} from '@/store/actions/home';
import {dispatch} from '@/store/storeRef';
import {forgetFiles} from './forgetFiles';

/**
 * The first step of switching accounts. Stops push messages, deletes the cached files, and replaces all
 * screens with the splash screen, so that no screen observes the old account's database while it is emptied.
 */
export function leaveAccount() {
  dispatch(homeActions.unsubscribeForPushNotifications());
  forgetFiles();
  openAlone(ROUTE_NAMES.LOGIN, {screen: ROUTE_NAMES.SPLASH, params: {isSwitching: true}});
}
