/*
 * Draws three tabs for one address: a stack of its own for home, then history and settings, whose
 * screens come through laterScreen. The account's mode decides which screen stands in the last
 * two. Link handling, history and the prefetcher of hints are mounted beside the navigator, so
 * they go on whichever tab is open.
 */
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { useAppMode } from '@/core/preferences/appMode';
import { t } from '@/i18n/t';
import { useLinksSubscription } from '@/screens/links/open/data/useLinksSubscription';
import { useKeepTonHistory } from '@/sync/history/useHistory';
import { HintsPrefetcher } from '@/sync/jettons/HintsPrefetcher';
import type { Address } from '@/ton/address';
import { tab, tabLayout, useTabBarOptions } from '../home/tabOptions';
import { laterScreen } from '../laterScreen';
import { LedgerNavigationStack } from './LedgerNavigationStack';

const Tab = createBottomTabNavigator();

/** The tabs of a hardware wallet's account. */
export function LedgerAppComponent({ address }: { address: Address }) {
  // laterScreen keeps one wrapper for each name, so a change of mode swaps the whole screen of a
  // tab instead of handing new props to the old one.
  const [isWallet] = useAppMode(address);
  useLinksSubscription({ isLedger: true });
  useKeepTonHistory(address);

  return (
    <>
      <Tab.Navigator initialRouteName="LedgerHome" screenOptions={useTabBarOptions()} screenLayout={tabLayout}>
        <Tab.Screen name="LedgerHome" component={LedgerNavigationStack} options={tab(t('home.home'), 'home')} />
        <Tab.Screen
          name="LedgerTransactions"
          getComponent={() => laterScreen(isWallet ? 'TransactionsFragment' : 'NuvelaTransactionsFragment')}
          options={tab(t('home.history'), 'history')}
        />
        <Tab.Screen
          name="LedgerSettings"
          getComponent={() => laterScreen(isWallet ? 'SettingsFragment' : 'NuvelaSettings')}
          options={tab(t('home.settings'), 'settings')}
        />
      </Tab.Navigator>
      <HintsPrefetcher address={address} />
    </>
  );
}
