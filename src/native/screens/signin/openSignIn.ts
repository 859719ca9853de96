import type {StackNavigationProp} from '@react-navigation/stack';
import {openAlone} from '@/lib/navigationService';
import {ROUTE_NAMES, type RouteName} from '@/lib/routeNames';

type Navigation = StackNavigationProp<any>;

/** Goes back to a screen that lies beneath, or opens it when there is none. */
const returnTo = (route: string) => (navigation: Navigation) =>
  navigation.navigate(route, undefined, {pop: true});

export const openLoginHome = returnTo(ROUTE_NAMES.LOGIN_HOME);
export const openEmailLogin = returnTo(ROUTE_NAMES.LOGIN_WITH_EMAIL);

/** Opens the sign-in in place of everything else, at one of its screens; the login home is the way back. */
export function openSignIn(name: RouteName, params?: object) {
  const home = {name: ROUTE_NAMES.LOGIN_HOME};
  const routes = name === ROUTE_NAMES.LOGIN_HOME ? [{name, params}] : [home, {name, params}];
  openAlone(ROUTE_NAMES.LOGIN, {state: {routes, index: routes.length - 1}});
}
