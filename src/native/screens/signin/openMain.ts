import {openAlone} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';

interface MainParams {
  /** The user's world has to be fetched whole first. */
  initSync: boolean;
  notifcustomData?: string | null;
}

/** Opens the Main screen in place of everything else. */
export const openMain = (params: MainParams) =>
  openAlone(ROUTE_NAMES.MAIN, {screen: ROUTE_NAMES.MAIN, params: {screen: ROUTE_NAMES.MAIN, params}});
