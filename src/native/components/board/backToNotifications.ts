import {goBack, returnTo} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';

/** Leaves a screen that the list of notifications has opened. The list is still there, perhaps beneath others. */
export function backToNotifications() {
  goBack();
  // By its own name: the assistant's is that of its first screen, too.
  returnTo(ROUTE_NAMES.ZOLVA_NOTIFICATIONS);
}
