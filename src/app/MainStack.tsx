/*
 * Builds the root navigator from the `presentations` table: each key becomes a screen, whose
 * component is looked up in `rootScreens` under the same name. Which screen comes first is settled
 * once per mount, and `gatedRouter` handles the moves after that.
 */
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useEffect, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getIsTestnet } from '@/core/network';
import { emptyLockGate, gatedRouter } from '@/navigation/lockGate';
import { navigationRef } from '@/navigation/navigationRef';
import type { RootRoutes } from '@/navigation/routes';
import { resolveOnboarding } from '@/navigation/startRoute';
import { onBackKey } from '@/platform/backKey';
import { isLatestIos } from '@/platform/isLatestIos';
import { isIos, isWeb } from '@/platform/os';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { presentations } from './presentation';
import { rootLayout } from './rootLayout';
import { rootScreens } from './screens';
import { screenOf } from './screenTable';
import { useStackOptions } from './useStackOptions';

const Stack = createNativeStackNavigator();
/**
 * A screen missing from `presentations` is not registered, even if `rootScreens` has it.
 */
const routes = Object.keys(presentations) as (keyof RootRoutes)[];

/** Every screen of the app stands here, or in a stack of one that does. */
export function MainStack() {
  // An initializer runs once per mount, so later renders neither empty the gate again nor change
  // the first route. A reboot mounts this anew and so repeats both.
  const [firstRoute] = useState(() => {
    emptyLockGate();
    return resolveOnboarding(getIsTestnet(), true);
  });
  // The navigator hears the back key by itself on phones alone.
  useEffect(() => (isWeb ? onBackKey(goBack) : undefined), []);
  // Hooks can't be called inside the `map` below, so their values are gathered here and passed to
  // every entry. A new theme or inset gives new options.
  const surroundings = { theme: useTheme(), bottomInset: useSafeAreaInsets().bottom, isIos, isLatestIos };
  return (
    <Stack.Navigator
      initialRouteName={firstRoute}
      screenOptions={useStackOptions()}
      screenLayout={rootLayout}
      UNSTABLE_router={gatedRouter}
    >
      {routes.map((name) => (
        <Stack.Screen
          key={name}
          name={name}
          getComponent={() => screenOf(rootScreens, name)}
          options={presentations[name](surroundings)}
        />
      ))}
    </Stack.Navigator>
  );
}

function goBack(): boolean {
  // False says that no step back was taken.
  if (!navigationRef.canGoBack()) return false;
  navigationRef.goBack();
  return true;
}
