import type {AppStackNavigator} from './AppStackNavigator';
import type {MainStackNavigator, VantuStackNavigator} from './MainStackNavigator';
import type {Navigator, StackRoute} from './stackOf';

type PropsOf<Screen> = Screen extends (props: infer Props, ...more: any[]) => any
  ? Props
  : Screen extends new (props: infer Props, ...more: any[]) => any
    ? Props
    : never;
/** What a screen reads from its route. To one that reads nothing anything can be handed. */
type ParamsOf<Screen> =
  PropsOf<Screen> extends {route: {params?: infer Params}}
    ? [Params] extends [undefined]
      ? Record<string, unknown>
      : NonNullable<Params>
    : Record<string, unknown>;
type ParamsIn<Stack> =
  Stack extends Navigator<infer Routes extends readonly StackRoute[]>
    ? {[Route in Routes[number] as Route[0]]: ParamsOf<ReturnType<Route[1]>>}
    : never;

declare global {
  interface AppRoutes {
    // Names of navigators are names of screens further in, too; what is handed to those leads into them.
    params: Omit<
      ParamsIn<typeof MainStackNavigator> & ParamsIn<typeof AppStackNavigator>,
      'Main' | 'ZolvaVantu'
    > &
      ParamsIn<typeof VantuStackNavigator>;
  }
}
