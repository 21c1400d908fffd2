/*
 * Follows the status bar style while a modal covers a dark screen and leaves it again, before and
 * after the theme changes. The real App wraps a small navigator, DarkScreen asks for light text on
 * focus, and the style is read from the last call to the mocked native module.
 */
import { expect, jest, test } from '@jest/globals';
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render, screen, userEvent } from '@testing-library/react-native';
import { NativeModules, Text } from 'react-native';
import { App } from '@/app/App';
import { rootLayout } from '@/app/rootLayout';
import { rootStore } from '@/core/stores/rootStore';
import { typedNavigate } from '@/navigation/navigate';
import { navigationRef } from '@/navigation/navigationRef';
import { isIos } from '@/platform/os';
import { AlertFragment } from '@/screens/settings/AlertFragment';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { themeStyleState } from '@/ui/theme/themeStyle';

const Stack = createNativeStackNavigator();
const Inner = createNativeStackNavigator();

function DarkScreen() {
  useStatusBarOnFocus('light');
  return <Text>Dark in both themes</Text>;
}

/**
 * Nested, so that the screen that sets the style lies one navigator below the one that shows the
 * modal.
 */
const Home = () => (
  <Inner.Navigator>
    <Inner.Screen name="Dark" component={DarkScreen} />
  </Inner.Navigator>
);

/** What the system was last told. React Native may tell it at the end of a frame. */
async function textOfStatusBar() {
  // Waits out the frame inside act, so that a late update is counted before the last call is read.
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  return jest.mocked(NativeModules.StatusBarManager.setStyle).mock.lastCall?.[0];
}

test('the status bar can be read on each screen, also after another one has gone', async () => {
  await render(
    <App>
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator screenLayout={rootLayout}>
          <Stack.Screen name="Home" component={Home} />
          <Stack.Screen name="Alert" component={AlertFragment} options={{ presentation: 'modal' }} />
        </Stack.Navigator>
      </NavigationContainer>
    </App>,
  );
  await screen.findByText('Dark in both themes', {}, { timeout: 60_000 });
  const coverAndUncover = async () => {
    expect(await textOfStatusBar()).toBe('light-content');
    await act(async () => typedNavigate(navigationRef, 'Alert', { title: 'A title' }));
    // On iOS the style stays as it was under the modal. On Android the alert brings its own dark
    // text, which has to give way again once OK closes it.
    expect(await textOfStatusBar()).toBe(isIos ? 'light-content' : 'dark-content');
    await userEvent.press(await screen.findByRole('button', { name: 'OK' }));
    expect(await textOfStatusBar()).toBe('light-content');
  };
  await coverAndUncover();
  // Ends on light, so the second round expects the same values. It fails if a theme change
  // replaces the style that the focused screen asked for.
  for (const theme of ['dark', 'light'] as const) await act(async () => rootStore().set(themeStyleState, theme));
  await coverAndUncover();
});
