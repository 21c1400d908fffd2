/*
 * Builds the stack inside the first tab of a hardware wallet, one screen for each listed name. It
 * opens on LedgerHome, and screenOf finds a component when the navigator first asks for it.
 */
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import type { LedgerRoutes } from '@/navigation/routes';
import { LedgerHomeFragment } from '@/screens/home/LedgerHomeFragment';
import { type ScreenTable, screenOf } from '../screenTable';
import { useStackOptions } from '../useStackOptions';

const Stack = createNativeStackNavigator();

/**
 * initialRouteName picks the first screen, so the order here doesn't. A name has to be listed to
 * be reachable in this stack.
 */
const routes: (keyof LedgerRoutes)[] = [
  'LedgerHome',
  'LedgerStaking',
  'LedgerStakingPools',
  'LedgerLiquidStaking',
  'LedgerLiquidUSDeStaking',
  'LedgerJettonWallet',
  'LedgerTonWallet',
];

/**
 * Holds LedgerHome alone; the six other names reach screenOf without an entry in this table.
 */
const screens: ScreenTable<keyof LedgerRoutes> = {
  LedgerHome: () => LedgerHomeFragment,
};

/** The first tab's screens, which keep the tab bar below them. */
export function LedgerNavigationStack() {
  return (
    <Stack.Navigator initialRouteName="LedgerHome" screenOptions={{ ...useStackOptions(), headerShown: false }}>
      {routes.map((name) => (
        <Stack.Screen key={name} name={name} getComponent={() => screenOf(screens, name)} />
      ))}
    </Stack.Navigator>
  );
}
