/*
 * Checks `openContact` against real navigators: tabs nested in a root stack, as home is in the
 * app. The one `Screen` component serves the tab and both root screens, and hands the provider's
 * actions out to the test. The test then compares the names on the root stack after each move.
 */
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { navigationRef } from '@/navigation/navigationRef';
import { queryClient } from '@/sync/cache/queryClient';
import { AddressBookLoader } from '@/sync/parties/AddressBookLoader';
import { type ScreenActions, useScreenActions } from '@/ui/screenActions';
import { ScreenActionsProvider } from './ScreenActionsProvider';

const Root = createNativeStackNavigator();
const Tabs = createBottomTabNavigator();
const bare = { headerShown: false };

/**
 * Set anew by each render of a `Screen`. It doesn't matter which one wrote last, since
 * `openContact` asks `navigationRef` where it is.
 */
let actions: ScreenActions;
function Screen() {
  actions = useScreenActions();
  return null;
}
const Home = () => (
  <Tabs.Navigator screenOptions={bare}>
    <Tabs.Screen name="More" component={Screen} />
  </Tabs.Navigator>
);

afterEach(cleanup);

// `openContact` compares the key of the focused route with that of the top root route.
test('a contact takes the place of the screen that named it, but never of home', () => {
  render(
    <QueryClientProvider client={queryClient}>
      <AddressBookLoader>
        <ScreenActionsProvider>
          <NavigationContainer ref={navigationRef}>
            <Root.Navigator screenOptions={bare}>
              <Root.Screen name="Home" component={Home} />
              <Root.Screen name="Transaction" component={Screen} />
              <Root.Screen name="Contact" component={Screen} />
            </Root.Navigator>
          </NavigationContainer>
        </ScreenActionsProvider>
      </AddressBookLoader>
    </QueryClientProvider>,
  );
  const stack = () => navigationRef.getRootState()?.routes.map(({ name }) => name);
  // Focused is `More`, on top of the root is `Home`: the keys differ, so the contact is pushed.
  act(() => actions.openContact?.('EQ'));
  expect(stack()).toEqual(['Home', 'Contact']);

  act(() => navigationRef.goBack());
  // `Transaction` is both focused and on top of the root, so this time it is replaced, and the
  // stack keeps two routes instead of three.
  act(() => navigationRef.navigate('Transaction'));
  act(() => actions.openContact?.('EQ'));
  expect(stack()).toEqual(['Home', 'Contact']);
  // The names alone would not show that the address came along with the replacement.
  expect(navigationRef.getCurrentRoute()?.params).toEqual({ address: 'EQ' });
});
