import {openAlone} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';

interface MainParams {
  /** Whether the first sync, which loads all the user's data, still has to run. */
  initSync: boolean;
  notifcustomData?: string | null;
}

/** Replaces all open screens with the Main screen. */
export const openMain = (params: MainParams) =>
  openAlone(ROUTE_NAMES.MAIN, {screen: ROUTE_NAMES.MAIN, params: {screen: ROUTE_NAMES.MAIN, params}});
