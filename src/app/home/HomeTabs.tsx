import { type BottomTabNavigationOptions, createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { BlurView } from 'expo-blur';
import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useAppMode } from '@/core/preferences/appMode';
import { t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import { useConnectPendingRequests } from '@/screens/tonconnect/data/pendingRequests';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { useIsChatReady } from '../passThroughs';
import { screenOf } from '../screenTable';
import { TabContent } from './TabContent';
import { TabIcon } from './TabIcon';
import { tabScreens } from './tabScreens';
import { WalletNavigationStack } from './WalletNavigationStack';

const Tab = createBottomTabNavigator();

const layout = ({ route, children }: { route: { name: string }; children: ReactElement }) => (
  <TabContent name={route.name}>{children}</TabContent>
);

const tab = (title: string, icon: IconName, hasBadge = false): BottomTabNavigationOptions => ({
  title,
  tabBarIcon: ({ focused }) => <TabIcon name={icon} focused={focused} hasBadge={hasBadge} />,
});

/** The tabs of the selected wallet's mode. */
export function HomeTabs() {
  const theme = useTheme();
  const [isWallet] = useAppMode(useSelectedAccount()?.address);
  const hasRequests = useConnectPendingRequests().length > 0;
  const hasChat = useIsChatReady();

  const options: BottomTabNavigationOptions = {
    headerShown: false,
    tabBarActiveTintColor: theme.accent,
    tabBarInactiveTintColor: theme.textSecondary,
    tabBarLabelStyle: styles.label,
    ...(isIos
      ? {
          tabBarStyle: styles.floatingBar,
          tabBarBackground: () => <BlurView tint={theme.style} intensity={80} style={StyleSheet.absoluteFill} />,
        }
      : { tabBarStyle: { backgroundColor: theme.surfaceOnBg, borderTopColor: theme.border } }),
  };

  return (
    <Tab.Navigator initialRouteName="Wallet-Stack" screenOptions={options} screenLayout={layout}>
      <Tab.Screen
        name="Wallet-Stack"
        component={WalletNavigationStack}
        options={tab(t('home.home'), 'home', hasRequests)}
      />
      <Tab.Screen
        name="Transactions"
        getComponent={() => screenOf(tabScreens, isWallet ? 'TransactionsFragment' : 'NuvelaTransactionsFragment')}
        options={tab(t('home.history'), 'history')}
      />
      {isWallet ? (
        <Tab.Screen
          name="Browser"
          getComponent={() => screenOf(tabScreens, 'BrowserFragment')}
          options={tab(t('home.browser'), 'browser')}
        />
      ) : null}
      {!isWallet && hasChat ? (
        <Tab.Screen
          name="AIChatTab"
          getComponent={() => screenOf(tabScreens, 'NuvelaAIChatTab')}
          options={tab(t('aiChat.title'), 'assistant')}
        />
      ) : null}
      <Tab.Screen
        name="More"
        getComponent={() => screenOf(tabScreens, isWallet ? 'SettingsFragment' : 'NuvelaSettings')}
        options={tab(t('home.settings'), 'settings')}
      />
    </Tab.Navigator>
  );
}

const styles = StyleSheet.create({
  // A browser would squeeze the line into what the icon leaves, and cut off its descenders.
  label: { flexShrink: 0, lineHeight: 14, marginTop: -2 },
  floatingBar: { position: 'absolute', borderTopWidth: 0, backgroundColor: 'transparent' },
});
