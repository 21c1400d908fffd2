/*
 * Lays out the bottom tabs for one of two modes of the selected account. Home, history and
 * settings are there in both, while the browser belongs to wallet mode and the chat to the other.
 * Apart from home, screens are fetched through `laterScreen` when a tab is first drawn.
 */
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useAppMode } from '@/core/preferences/appMode';
import { t } from '@/i18n/t';
import { useIsChatReady } from '@/screens/chat/data/useIsChatReady';
import { useConnectPendingRequests } from '@/screens/tonconnect/data/pendingRequests';
import { laterScreen } from '../laterScreen';
import { chatTabLayout, tab, tabLayout, useTabBarOptions } from './tabOptions';
import { WalletNavigationStack } from './WalletNavigationStack';

const Tab = createBottomTabNavigator();

/** The tabs of the selected wallet's mode. */
export function HomeTabs() {
  // `TabContent` knows some tabs by name, so a rename below has to be made there too.
  const options = useTabBarOptions();
  // The account may be undefined, and the mode is then asked for without an address.
  const [isWallet] = useAppMode(useSelectedAccount()?.address);
  // One request or five give the same dot, so the count is reduced to a boolean.
  const hasRequests = useConnectPendingRequests().length > 0;
  const hasChat = useIsChatReady();

  // Wallet mode gives four tabs; the other gives four with the chat and three without.
  return (
    <Tab.Navigator initialRouteName="Wallet-Stack" screenOptions={options} screenLayout={tabLayout}>
      <Tab.Screen
        name="Wallet-Stack"
        component={WalletNavigationStack}
        options={tab(t('home.home'), 'home', hasRequests)}
      />
      <Tab.Screen
        name="Transactions"
        getComponent={() => laterScreen(isWallet ? 'TransactionsFragment' : 'NuvelaTransactionsFragment')}
        options={tab(t('home.history'), 'history')}
      />
      {isWallet ? (
        <Tab.Screen
          name="Browser"
          getComponent={() => laterScreen('BrowserFragment')}
          options={tab(t('home.browser'), 'browser')}
        />
      ) : null}
      {!isWallet && hasChat ? (
        <Tab.Screen
          name="AIChatTab"
          getComponent={() => laterScreen('NuvelaAIChatTab')}
          layout={chatTabLayout}
          options={tab(t('aiChat.title'), 'assistant')}
        />
      ) : null}
      <Tab.Screen
        name="More"
        getComponent={() => laterScreen(isWallet ? 'SettingsFragment' : 'NuvelaSettings')}
        options={tab(t('home.settings'), 'settings')}
      />
    </Tab.Navigator>
  );
}
