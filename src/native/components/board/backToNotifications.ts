import {goBack, returnTo} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';

/** Goes back to the list of notifications from a screen that it has opened. Closes all screens above it. */
export function backToNotifications() {
  goBack();
  // The list has a route name of its own. That of the assistant would lead to the assistant's first screen.
  returnTo(ROUTE_NAMES.ZOLVA_NOTIFICATIONS);
}
