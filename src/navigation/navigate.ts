import {
  CommonActions,
  type NavigationAction,
  type NavigationProp,
  type ParamListBase,
  StackActions,
} from '@react-navigation/native';
import { whenOpen } from './lockGate';
import { nestedIn, type ParamsOf, type RouteName } from './routes';

/** A screen's handle on its own place in its navigator. */
export type BaseNavigation = NavigationProp<ParamListBase>;

/** What moving takes: a screen's handle, or the reference for code outside screens. */
interface Mover {
  dispatch(action: NavigationAction): void;
  /** Of the reference it is undefined until somebody has moved. */
  getState(): { type?: string; routeNames?: readonly string[] } | undefined;
  getParent(): Mover | undefined;
}

type Params = object | undefined;

/** Each of these is a question to the user. It always opens anew, so that no question changes under a finger. */
const alwaysNew: ReadonlySet<string> = new Set<RouteName>([
  'Transfer',
  'Sign',
  'TonConnectSign',
  'TonConnectAuthenticate',
  'Authenticate',
  'Install',
  'SolanaTransfer',
  'LedgerSignTransfer',
  'LedgerSignData',
  'Alert',
]);

/**
 * Opens a route, wherever the screen stands; the parameters are copied. A route that is already on top gets the new
 * parameters instead of a second screen.
 *
 * Whoever navigates late, after a wait, asks `isFocused` first: from a tab's stack this closes what lies above home.
 */
export function typedNavigate<Name extends RouteName>(
  navigation: Mover,
  route: Name,
  ...[params]: ParamsOf<Name>
): void {
  const copy = { ...params };
  if (alwaysNew.has(route)) navigation.dispatch(StackActions.push(route, copy));
  else if (isWithinReach(navigation, route)) {
    // Home is there once: moving to it closes what lies above.
    navigation.dispatch(CommonActions.navigate(route, copy, { pop: route === 'Home' }));
  } else {
    const target = fromRoot(route, copy);
    navigation.dispatch(CommonActions.navigate(target.name, target.params, { pop: true }));
  }
}

/** Puts a route in the screen's place. One that the screen's own stack doesn't hold opens the ordinary way. */
export function typedReplace<Name extends RouteName>(navigation: Mover, route: Name, ...args: ParamsOf<Name>): void {
  const { type, routeNames } = navigation.getState() ?? {};
  if (type === 'stack' && routeNames?.includes(route)) navigation.dispatch(StackActions.replace(route, args[0]));
  else typedNavigate(navigation, route, ...args);
}

/** Leaves one route in the navigator that holds it. */
export function typedNavigateAndReplaceAll<Name extends RouteName>(
  navigation: Mover,
  route: Name,
  ...[params]: ParamsOf<Name>
): void {
  const target = isWithinReach(navigation, route) ? { name: route, params } : fromRoot(route, params);
  navigation.dispatch(CommonActions.reset({ index: 0, routes: [target] }));
}

/**
 * Takes one screen out of its stack, if it is still there. Going back would close whatever lies over it, or run the screen's
 * own handler of the back key.
 */
export function closeScreen(navigation: BaseNavigation, key: string): void {
  // The stack of a locked app has the unlock screen in it, which would come back.
  whenOpen(() => {
    const stack = navigation.getState();
    const routes = stack.routes.filter((route) => route.key !== key);
    if (routes.length === 0 || routes.length === stack.routes.length) return;
    navigation.dispatch({ ...CommonActions.reset({ ...stack, index: routes.length - 1, routes }), target: stack.key });
  });
}

/** An action travels from the screen's own navigator outward, never into another one. */
function isWithinReach(navigation: Mover, route: RouteName): boolean {
  if (!(route in nestedIn)) return true;
  for (let around: Mover | undefined = navigation; around; around = around.getParent()) {
    if (around.getState()?.routeNames?.includes(route)) return true;
  }
  return false;
}

function fromRoot(route: RouteName, params: Params): { name: string; params: Params } {
  const path: readonly string[] = nestedIn[route as keyof typeof nestedIn];
  return path.reduceRight<{ name: string; params: Params }>(
    // Without `initial: false` the screen would take the first one's place.
    (inner, name) => ({ name, params: { screen: inner.name, initial: false, params: inner.params } }),
    { name: route, params },
  );
}
