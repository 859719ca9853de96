import {navigationRef} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';

/**
 * Replaces the app's navigation: these screens are open above the tabs. Returns a mock that gets the key of
 * each screen that closes.
 */
export function openScreens(...keys: string[]) {
  const closed = jest.fn();
  const routes = keys.map(key => ({key, name: key}));
  navigationRef.current = {
    getRootState: () => ({routeNames: [ROUTE_NAMES.CHAT], routes}),
    dispatch: ({source}: {source: string}) => closed(source),
  } as any;
  return closed;
}
