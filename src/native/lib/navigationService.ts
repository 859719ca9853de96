import {createRef, type RefObject} from 'react';
import {CommonActions, type NavigationContainerRef, type Route} from '@react-navigation/native';

type Params = Record<string, any>;

/** The app's navigation container, once the root component has mounted it. */
export const navigationRef = createRef<NavigationContainerRef<Record<string, Params | undefined>>>();

/** Whether the container can already navigate; set in its `onReady`. */
export const isReadyRef: RefObject<boolean | null> = createRef<boolean>();

/** Opens a route; dropped while the container is not ready. */
export function navigate(name: string, params: Params = {}) {
  if (isReadyRef.current) navigationRef.current?.navigate(name, params);
}

export function goBack() {
  navigationRef.current?.goBack();
}

export const isGoBack = (): boolean | undefined => navigationRef.current?.canGoBack();

/** Makes the route the only one of the stack. */
export function navigateAndReset(name: string, params?: Params) {
  navigationRef.current?.dispatch(CommonActions.reset({index: 0, routes: [{name, params}]}));
}

export const getCurrentScreenData = () =>
  navigationRef.current?.getCurrentRoute() as Route<string, Params | undefined> | undefined;

export const getCurrentScreenName = () => getCurrentScreenData()?.name;
