import { createNativeStackNavigator } from '@react-navigation/native-stack';
import type { WalletRoutes } from '@/navigation/routes';
import { screenOf } from '../screenTable';
import { useStackOptions } from '../useStackOptions';
import { walletScreens } from './walletScreens';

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

/** The first tab's screens, which keep the tab bar below them. */
export function WalletNavigationStack() {
  return (
    <Stack.Navigator initialRouteName="Wallet" screenOptions={{ ...useStackOptions(), headerShown: false }}>
      {routes.map((name) => (
        <Stack.Screen key={name} name={name} getComponent={() => screenOf(walletScreens, name)} />
      ))}
    </Stack.Navigator>
  );
}
