import {returnTo} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';

/** The tabs lie beneath every other screen; what stands above them closes. */
export const openCalendar = () => returnTo(ROUTE_NAMES.MAIN, {screen: ROUTE_NAMES.EVENTS});
