import type {ComponentType, ReactElement} from 'react';
import {createStackNavigator, type StackNavigationOptions} from '@react-navigation/stack';
import {ScreenBoundary} from '@/components/Boundary';

export type StackRoute = readonly [
  name: string,
  getScreen: () => ComponentType<any>,
  options?: StackNavigationOptions,
];

/** In a browser a screen would otherwise grow with its content, and its lists would never scroll. */
const asTallAsPhone = {flex: 1};

/** Its type remembers the routes, for what `navigate` may hand to them. */
export type Navigator<Routes> = (() => ReactElement) & {routes?: Routes};

interface Layout {
  children: ReactElement;
  navigation: {canGoBack: () => boolean; goBack: () => void};
}

/** What one screen can't draw ends that screen alone. */
export const safely = ({children, navigation}: Layout) => (
  <ScreenBoundary onBack={navigation.canGoBack() ? navigation.goBack : undefined}>{children}</ScreenBoundary>
);

/** A stack navigator with these routes, the first one showing first. With `getId` a route has a screen for each id. */
export function stackOf<const Routes extends readonly StackRoute[]>(
  routes: Routes,
  screenOptions: StackNavigationOptions = {headerShown: false},
  getId?: (route: {params?: object}) => string | undefined,
): Navigator<Routes> {
  const Stack = createStackNavigator();
  const screens = routes.map(([name, getComponent, options]) => (
    <Stack.Screen key={name} name={name} getComponent={getComponent} options={options} getId={getId} />
  ));
  return function StackOf() {
    return (
      <Stack.Navigator screenLayout={safely} screenOptions={{cardStyle: asTallAsPhone, ...screenOptions}}>
        {screens}
      </Stack.Navigator>
    );
  };
}

/** The screen comes in from the right edge, over the full width. */
export const horizontalAnimation: StackNavigationOptions = {
  cardStyleInterpolator: ({current, layouts}) => ({
    cardStyle: {
      transform: [
        {
          translateX: current.progress.interpolate({
            inputRange: [0, 1],
            outputRange: [layouts.screen.width, 0],
          }),
        },
      ],
    },
  }),
};
