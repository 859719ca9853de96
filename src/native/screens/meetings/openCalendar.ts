import {returnTo} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';

/** Shows the calendar, for who is at the tabs. */
export const openCalendar = () => returnTo(ROUTE_NAMES.MAIN, {screen: ROUTE_NAMES.EVENTS});
