import {goBack, navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';

/** Leaves a screen that the list of notifications has opened. */
export function backToNotifications() {
  goBack();
  navigate(ROUTE_NAMES.VANTU, {screen: ROUTE_NAMES.ZOLVA_NOTIFICATIONS});
}
