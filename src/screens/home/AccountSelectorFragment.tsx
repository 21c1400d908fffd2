/*
 * Shows the wallets to choose from, with a button that adds another. On iOS it is a sheet at the
 * bottom of the screen, and a press above it goes back; elsewhere it fills the screen and has a
 * header with a back button. The button's handler comes from useAddWallet, which asks for the way
 * in and then navigates to creating, importing or connecting a hardware wallet.
 */
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAppState } from '@/core/appState/appStateAtom';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isLatestIos } from '@/platform/isLatestIos';
import { isIos } from '@/platform/os';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { showActionSheet } from '@/ui/feedback/showActionSheet';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { selectorHeight } from './components/selectorHeight';
import { WalletSelector } from './components/WalletSelector';

/** Lets the user change to another wallet, or add one. */
export const AccountSelectorFragment = fragment(AccountSelector);

function AccountSelector() {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const window = useWindowDimensions();
  const { goBack } = useTypedNavigation();
  const addWallet = useAddWallet();
  // Wallets of the app and of the Ledger count together, as the height of the sheet depends on
  // both.
  const rows = useAppState().addresses.length + useLedgerTransport().wallets.length;

  // Without a height the sheet fills the space, on iOS from below the top inset.
  const height = isIos ? selectorHeight(rows, window.height) : undefined;
  // The padding under the button is dropped on the latest iOS and where the sheet has no height of
  // its own. Otherwise it is the bottom inset, or 32 on a device without one: an inset of 34 gives
  // 34, and 0 gives 32.
  const below = isLatestIos || !height ? 0 : bottom || 32;
  return (
    <View style={styles.screen}>
      {isIos ? <Pressable aria-hidden tabIndex={-1} onPress={goBack} style={StyleSheet.absoluteFill} /> : null}
      <View
        style={[
          styles.sheet,
          height ? { height } : { flex: 1, marginTop: isIos ? top : 0 },
          isIos
            ? [styles.corners, { backgroundColor: theme.elevation, paddingBottom: below }]
            : { backgroundColor: theme.backgroundPrimary, paddingTop: top, paddingBottom: bottom },
        ]}
      >
        {isIos ? (
          <Text role="heading" style={[Typography.semiBold17_24, styles.title, { color: theme.textPrimary }]}>
            {t('common.wallets')}
          </Text>
        ) : (
          <ScreenHeader title={t('common.wallets')} onBackPressed={goBack} style={styles.header} />
        )}
        <View style={styles.list}>
          <WalletSelector />
        </View>
        <RoundButton title={t('wallets.addNewTitle')} onPress={addWallet} style={styles.button} />
      </View>
    </View>
  );
}

/** Asks how the further wallet comes in, and goes on there. */
function useAddWallet() {
  const navigation = useTypedNavigation();
  const { tonTransport, addr, reset } = useLedgerTransport();

  // The selector is closed first, so that going back from the next screen doesn't lead to it
  // again. The 50 ms let that step be taken before the new route is pushed.
  const setUp = (route: 'WalletCreate' | 'WalletImport') => {
    navigation.goBack();
    setTimeout(() => navigation.navigate(route, { additionalWallet: true }), 50);
  };
  // With a transport at hand the accounts can be chosen at once, and the selector stays
  // underneath. Without one the Ledger state is reset and the connection screen takes the
  // selector's place.
  const connect = () => {
    if (tonTransport) return navigation.navigateLedgerSelectAccount({ selectedAddress: addr });
    reset();
    navigation.replace('Ledger');
  };
  return async () => {
    // The numbers compared below are positions in this list, so a change of order has to be made
    // in both places. Cancel is 0 and matches none of them.
    const options = [
      t('common.cancel'),
      t('create.addNew'),
      t('welcome.importWallet'),
      t('hardwareWallet.actions.connect'),
    ];
    const choice = await showActionSheet({ options, cancelIndex: 0 });
    if (choice === 1) setUp('WalletCreate');
    if (choice === 2) setUp('WalletImport');
    if (choice === 3) connect();
  };
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end' },
  sheet: { overflow: 'hidden' },
  corners: { borderTopStartRadius: 20, borderTopEndRadius: 20 },
  title: { textAlign: 'center', paddingVertical: 16 },
  header: { paddingHorizontal: 16 },
  list: { flex: 1 },
  button: { margin: 16 },
});
