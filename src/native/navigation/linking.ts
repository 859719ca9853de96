import type {LinkingOptions, PathConfigMap} from '@react-navigation/native';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {appSettings} from '@/platform/serverConfig';

/** Links such as `zolvav2://<host>/splash/<customData>` open the splash screen. */
export const linking: LinkingOptions<any> = {
  prefixes: [`zolvav2://${appSettings.deepLinkHost}`],
  config: {
    screens: {
      Zolva: {
        screens: {
          [ROUTE_NAMES.MAIN]: {screens: {[ROUTE_NAMES.MAIN]: {}}},
          [ROUTE_NAMES.LOGIN]: {screens: {[ROUTE_NAMES.SPLASH]: 'splash/:customData'}},
        } as PathConfigMap<any>,
      },
    },
  },
};
