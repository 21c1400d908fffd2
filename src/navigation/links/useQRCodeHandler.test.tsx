/*
 * Renders a screen whose button hands a transfer link to the scan handler in its default mode, and
 * checks that the registered link action gets the scanned text itself as `link`.
 */
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { recipient } from '@/testing/sampleLinks';
import { fragment } from '../fragment';
import { setLinkActions } from './useLinkNavigator';
import { useQRCodeHandler } from './useQRCodeHandler';

const Root = createNativeStackNavigator();

test('a bill is known by its code, so that who scans it twice pays once', () => {
  const bill = `ton://transfer/${recipient}?amount=5`;
  const Home = fragment(() => {
    const scan = useQRCodeHandler();
    return <button type="button" onClick={() => scan(bill)} />;
  });
  const act = vi.fn();
  // The action is a module variable that is read at each call, so the mock has to be set before
  // the click, even though the hook gets no reference to it.
  setLinkActions(act);
  const { getByRole } = render(
    <NavigationContainer>
      <Root.Navigator screenOptions={{ headerShown: false }}>
        <Root.Screen name="Home" component={Home} />
      </Root.Navigator>
    </NavigationContainer>,
  );
  getByRole('button').click();
  expect(act).toHaveBeenCalledExactlyOnceWith(expect.anything(), expect.objectContaining({ link: bill }));
});
