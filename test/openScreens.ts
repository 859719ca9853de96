import {navigationRef} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';

/** Stands in for the app's navigation: these screens lie over the tabs. Hears of each that closes. */
export function openScreens(...keys: string[]) {
  const closed = jest.fn();
  const routes = keys.map(key => ({key, name: key}));
  navigationRef.current = {
    getRootState: () => ({routeNames: [ROUTE_NAMES.CHAT], routes}),
    dispatch: ({source}: {source: string}) => closed(source),
  } as any;
  return closed;
}
