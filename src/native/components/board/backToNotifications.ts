import {goBack, returnTo} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';

/**
 * Goes back from a screen that was opened from the list of notifications. Closes the screens above that list,
 * too.
 */
export function backToNotifications() {
  goBack();
  // The list has a route name of its own. That of the assistant would lead to the assistant's first screen.
  returnTo(ROUTE_NAMES.ZOLVA_NOTIFICATIONS);
}
