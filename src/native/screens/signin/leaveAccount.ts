import {openAlone} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {homeActions} from '@/store/actions/home';
import {dispatch} from '@/store/storeRef';
import {forgetFiles} from './forgetFiles';

/**
 * The first step from one account into another: the old one's pushes and files go, and so do its screens, as nothing
 * may watch its data while they go.
 */
export function leaveAccount() {
  dispatch(homeActions.unsubscribeForPushNotifications());
  forgetFiles();
  openAlone(ROUTE_NAMES.LOGIN, {screen: ROUTE_NAMES.SPLASH, params: {isSwitching: true}});
}
