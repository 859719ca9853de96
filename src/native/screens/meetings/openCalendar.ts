import {returnTo} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';

/** Returns to the calendar tab and closes the screens on top of it. */
export const openCalendar = () => returnTo(ROUTE_NAMES.MAIN, {screen: ROUTE_NAMES.EVENTS});
