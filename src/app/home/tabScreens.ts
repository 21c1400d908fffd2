/*
 * Maps three tab screen names to functions that return their components, so a component is looked
 * up when it is asked for, not when the table is built.
 */
import { BrowserFragment } from '@/screens/browser/BrowserFragment';
import { TransactionsFragment } from '@/screens/history/list/TransactionsFragment';
import { SettingsFragment } from '@/screens/settings/menu/SettingsFragment';
import type { ScreenTable } from '../screenTable';
import type { TabScreen } from '../unbuilt';

export const tabScreens: ScreenTable<TabScreen> = {
  TransactionsFragment: () => TransactionsFragment,
  BrowserFragment: () => BrowserFragment,
  SettingsFragment: () => SettingsFragment,
};
