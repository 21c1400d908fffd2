/*
 * Builds the native stack inside the first tab, with one screen for each name in a fixed list.
 * Wallet opens first, and screenOf is asked for a component only when the navigator calls
 * getComponent.
 */
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import type { WalletRoutes } from '@/navigation/routes';
import { WalletFragment } from '@/screens/home/WalletFragment';
import { type ScreenTable, screenOf } from '../screenTable';
import { useStackOptions } from '../useStackOptions';

const Stack = createNativeStackNavigator();

const routes: (keyof WalletRoutes)[] = [
  'Wallet',
  'Staking',
  'StakingPools',
  'LiquidStaking',
  'LiquidUSDeStaking',
  'JettonWallet',
  'SolanaWallet',
  'SolanaTokenWallet',
  'TonWallet',
];

/**
 * Names Wallet alone, so for the other eight routes screenOf finds no entry in this table.
 */
const screens: ScreenTable<keyof WalletRoutes> = { Wallet: () => WalletFragment };

/** The first tab's screens, which keep the tab bar below them. */
export function WalletNavigationStack() {
  // headerShown comes after the spread, so it wins over whatever useStackOptions says about the
  // header.
  return (
    <Stack.Navigator initialRouteName="Wallet" screenOptions={{ ...useStackOptions(), headerShown: false }}>
      {routes.map((name) => (
        <Stack.Screen key={name} name={name} getComponent={() => screenOf(screens, name)} />
      ))}
    </Stack.Navigator>
  );
}
