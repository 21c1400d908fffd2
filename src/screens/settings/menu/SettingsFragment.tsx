/*
 * Draws the settings tab: the selected wallet on top, then offers, cards of rows and the version.
 * What the cards hold is not decided here. `useMenu` gathers the state, `shownGroups` picks the
 * rows that suit it, and the same `menu` is then handed to each row's hint and handlers. The
 * offers need an account and are left out for a Ledger one.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTabBarOverlap } from '@/navigation/tabBar';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { Card } from '@/ui/components/Card';
import { Content } from '@/ui/components/SettingsScreen';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { SettingsOffers } from '../../banners/components/SettingsOffers';
import { SelectedWallet } from '../../home/components/header/SelectedWallet';
import { IconRow } from '../components/IconRow';
import { VersionFooter } from './components/VersionFooter';
import { shownGroups } from './data/rows';
import { useMenu } from './data/useMenu';

/** The last tab: the way to everything that can be set. */
export const SettingsFragment = fragment(SettingsTab);

function SettingsTab() {
  const theme = useTheme();
  // At least 12 stays free above the header: an inset of 0 gives 12, one of 47 gives 47.
  const { top } = useSafeAreaInsets();
  // Added to the list's bottom padding, so that the footer can be scrolled clear of the tab bar.
  const tabBar = useTabBarOverlap();
  const { ledgerName } = useLedgerTransport();
  const account = useSelectedAccount();
  // Made anew on each render, so rows and hints follow the hooks. A row lacking `action` or `work`
  // passes undefined on, not an empty function.
  const menu = useMenu();
  // The header is told the same thing, so it and the status bar change together.
  const isLight = theme.style === 'light';
  useStatusBarOnFocus(isLight ? 'dark' : 'light');

  return (
    <View style={[styles.screen, { paddingTop: Math.max(top, 12) }]}>
      <View style={styles.header}>
        <SelectedWallet onLightBackground={isLight} ledgerName={menu.isLedger ? ledgerName : undefined} />
      </View>
      <Content contentContainerStyle={{ paddingBottom: 16 + tabBar }}>
        {account && !menu.isLedger ? <SettingsOffers address={account.address} /> : null}
        {shownGroups(menu).map(({ group, rows }) => (
          <Card key={group} holdsRows style={{ backgroundColor: theme.surfaceOnBg }}>
            {rows.map(({ text, icon, hint, action, work }) => (
              <IconRow
                key={text}
                title={t(text)}
                hint={hint?.(menu)}
                dangerZone={group === 'danger'}
                icon={icon}
                onPress={action && (() => action(menu))}
                action={work && (() => work(menu))}
              />
            ))}
          </Card>
        ))}
        <VersionFooter />
      </Content>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { height: 56, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
});
