/*
 * Mounts a root stack with `gatedRouter` around tabs and a nested stack, and checks what the gate
 * does with moves while the unlock screen is open. Each test starts with Home, Security and
 * AppAuth in the root stack. The mounted screens leave their navigation objects in `screens`, so
 * that a test can move from a covered screen as well as through `navigationRef`. Unlocking then
 * shows which moves had waited and which were dropped.
 */
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { CommonActions, NavigationContainer, type NavigationState, StackActions } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, cleanup, render } from '@testing-library/react';
import { useEffect } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { emptyLockGate, gatedRouter, onUnlock, opened, unlock } from './lockGate';
import { type BaseNavigation, closeScreen } from './navigate';
import { navigationRef } from './navigationRef';

const Root = createNativeStackNavigator();
const Tabs = createBottomTabNavigator();
const Wallet = createNativeStackNavigator();
const bare = { headerShown: false };

/**
 * Filled on mount, by route name. "Wallet" is the screen inside the tab's stack; Home has no
 * entry, because it renders the tabs instead of `Screen`.
 */
let screens: Record<string, BaseNavigation> = {};
function Screen({ navigation, route }: { navigation: BaseNavigation; route: { name: string } }) {
  useEffect(() => {
    screens[route.name] = navigation;
  });
  return null;
}

const WalletStack = () => (
  <Wallet.Navigator screenOptions={bare}>
    <Wallet.Screen name="Wallet" component={Screen} />
    <Wallet.Screen name="StakingPools" component={Screen} />
  </Wallet.Navigator>
);
const Home = () => (
  <Tabs.Navigator screenOptions={bare}>
    <Tabs.Screen name="Wallet-Stack" component={WalletStack} />
    <Tabs.Screen name="More" component={Screen} />
  </Tabs.Navigator>
);

beforeEach(() => {
  render(
    <NavigationContainer ref={navigationRef}>
      <Root.Navigator screenOptions={bare} UNSTABLE_router={gatedRouter}>
        {['Home', 'Security', 'Transfer', 'AppAuth'].map((name) => (
          <Root.Screen key={name} name={name} component={name === 'Home' ? Home : Screen} />
        ))}
      </Root.Navigator>
    </NavigationContainer>,
  );
  act(() => navigationRef.navigate('Security'));
  // This gets through although it opens an unlock screen: the gate judges the state before the
  // move, which holds none yet.
  act(() => navigationRef.navigate('AppAuth'));
});

afterEach(() => {
  cleanup();
  // The queues are module state and outlive the tree. A move left over from one test would
  // otherwise run at the next test's unlock.
  emptyLockGate();
  screens = {};
});

const names = (state: NavigationState | undefined) => state?.routes.map(({ name }) => name);
const stack = () => names(navigationRef.getRootState());
/**
 * The same `goBack` outside `unlock` would change nothing, since the gate lets moves of a locked
 * stack through only while `unlock` runs its callback.
 */
const leave = () => act(() => unlock(() => screens.AppAuth!.goBack()));

/**
 * Title, move, and the routes of the root stack after the unlock. AppAuth is in none of them, as
 * `leave` takes it off before the waiting move runs.
 */
const moves: [string, () => void, string[]][] = [
  ['a link', () => navigationRef.navigate('Transfer'), ['Home', 'Security', 'Transfer']],
  [
    'a covered screen',
    () => screens.Security!.dispatch(StackActions.push('Transfer')),
    ['Home', 'Security', 'Transfer'],
  ],
  ['a covered screen that closes', () => screens.Security!.goBack(), ['Home']],
  [
    'a covered screen that is taken out of the stack',
    () => closeScreen(screens.Security!, navigationRef.getRootState()!.routes[1]!.key),
    ['Home'],
  ],
  ['a screen inside a tab', () => screens.Wallet!.navigate('Transfer'), ['Home', 'Security', 'Transfer']],
  ['a reset', () => screens.Security!.dispatch(CommonActions.reset({ routes: [{ name: 'Transfer' }] })), ['Transfer']],
  ['a reset from outside', () => navigationRef.resetRoot({ routes: [{ name: 'Transfer' }] }), ['Transfer']],
  ['pop to top', () => screens.Security!.dispatch(StackActions.popToTop()), ['Home']],
];

test.each(moves)('%s waits for the unlock and then moves once', (_, move, after) => {
  act(move);
  expect(stack()).toEqual(['Home', 'Security', 'AppAuth']);
  leave();
  expect(stack()).toEqual(after);
});

// None of the three is queued: the first is a GO_BACK without a source, the second names an unlock
// route, and the third comes from the unlock screen. Had the first waited, Security would be gone
// after `leave`.
test('the back key, a second lock and moves of the unlock screen itself are dropped', () => {
  act(() => navigationRef.goBack());
  act(() => navigationRef.navigate('AppAuth'));
  act(() => screens.AppAuth!.goBack());
  expect(stack()).toEqual(['Home', 'Security', 'AppAuth']);
  leave();
  expect(stack()).toEqual(['Home', 'Security']);
});

test("a move within a tab's own stack leaves the unlock screen on top", () => {
  // The inner stack handles this itself. The root is only asked to focus the route that holds it,
  // and `getStateForRouteFocus` returns the locked state unchanged.
  act(() => screens.Wallet!.navigate('StakingPools'));
  expect(stack()).toEqual(['Home', 'Security', 'AppAuth']);
  expect(screens.StakingPools).toBeDefined();
});

test('moves that waited run in order, and before anyone hears of the unlock', async () => {
  // Takes down the stack at the moment of the call, which proves that the waiting moves had
  // already run by then.
  const seen = vi.fn(() => stack());
  // Needs its own `stop` at the end, because `emptyLockGate` clears the queues but not the
  // listeners.
  const stop = onUnlock(seen);
  let isOpen = false;
  opened().then(() => {
    isOpen = true;
  });
  act(() => screens.Security!.goBack());
  act(() => navigationRef.navigate('Transfer'));

  // A move that doesn't get past the unlock screen opens nothing.
  await act(async () => unlock(() => {}));
  expect([isOpen, seen.mock.calls.length]).toEqual([false, 0]);

  // Both moves are still queued, since the first `unlock` returned before it took the queue. Now
  // Security closes first, and Transfer then opens on Home.
  await act(async () => unlock(() => screens.AppAuth!.goBack()));
  expect(isOpen).toBe(true);
  expect(seen.mock.results.map(({ value }) => value)).toEqual([['Home', 'Transfer']]);
  await opened();
  stop();
});
