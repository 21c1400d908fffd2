/*
 * Supplies what the tab navigators share: layouts that wrap each tab's content, a builder for one
 * tab's title and icon, and the look of the bar. A navigator takes tabLayout and useTabBarOptions
 * for all its tabs, then calls tab for each of them. The bar's look follows the theme and differs
 * between iOS and the other platforms.
 */
import type { BottomTabNavigationOptions } from '@react-navigation/bottom-tabs';
import { BlurView } from 'expo-blur';
import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import { isIos } from '@/platform/os';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { ChatTabContent, TabContent } from './TabContent';
import { TabIcon } from './TabIcon';

export const tabLayout = ({ route, children }: { route: { name: string }; children: ReactElement }) => (
  <TabContent name={route.name}>{children}</TabContent>
);

export const chatTabLayout = ({ children }: { children: ReactElement }) => <ChatTabContent>{children}</ChatTabContent>;

export const tab = (title: string, icon: IconName, hasBadge = false): BottomTabNavigationOptions => ({
  title,
  tabBarIcon: ({ focused }) => <TabIcon name={icon} focused={focused} hasBadge={hasBadge} />,
});

/** The tab bar of either kind of wallet. */
export function useTabBarOptions(): BottomTabNavigationOptions {
  const theme = useTheme();
  // On iOS the bar is absolutely positioned and transparent, so the content runs on beneath it and
  // the blur view supplies its backdrop. Elsewhere the bar takes its own space and has a solid
  // colour.
  return {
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
}

const styles = StyleSheet.create({
  // A browser would squeeze the line into what the icon leaves, and cut off its descenders.
  label: { flexShrink: 0, lineHeight: 14, marginTop: -2 },
  floatingBar: { position: 'absolute', borderTopWidth: 0, backgroundColor: 'transparent' },
});
