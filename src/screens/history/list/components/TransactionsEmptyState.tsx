/*
 * Fills the place of a history that has no entries with a drawing, a text and buttons to receive
 * or buy. The type decides which receive screen opens and whether buying can be offered;
 * `isWalletTab` makes everything larger and centres it in the height of the tab.
 */
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { ReceiveParams, SolanaReceiveParams } from '@/navigation/params/links';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useIsNeocryptoAvailable } from '@/sync/config/isNeocryptoAvailable';
import { RoundButton } from '@/ui/components/RoundButton';
import { Scene } from '@/ui/drawings/Scene';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/**
 * The Solana variant brings the parameters of its own receive screen, whereas for the other two
 * the address is looked up here or left undefined.
 */
type TransactionsEmptyStateProps = { isWalletTab?: boolean } & (
  | { type: 'ton' | 'ledger'; asset?: ReceiveParams['asset'] }
  | ({ type: 'solana' } & SolanaReceiveParams)
);

/** About what a tab's title, the tab bar and the system's bars take of the window. */
const AROUND_TAB = 200;

/** A history without entries, and the ways to a first one. */
export function TransactionsEmptyState(props: TransactionsEmptyStateProps) {
  const { type, isWalletTab } = props;
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const { height } = useWindowDimensions();
  const navigation = useTypedNavigation();
  const ledgerAddress = useLedgerTransport().addr?.address;
  // The hook stands first because `&&` skips what follows a false value, and a hook has to run on
  // each render.
  const canBuy = useIsNeocryptoAvailable() && !isTestnet && type !== 'ledger';

  const receive = () => {
    // Tests `props.type` and not the `type` taken out above, since only this narrows `props` to
    // the variant with `addr`.
    if (props.type === 'solana') return navigation.navigateSolanaReceive({ addr: props.addr, asset: props.asset });
    // Without a known address of the device `addr` stays undefined and the flag below is false,
    // even for 'ledger'.
    const addr = type === 'ledger' ? ledgerAddress : undefined;
    navigation.navigateReceive({ addr, asset: props.asset }, !!addr);
  };

  const [title, description] = isWalletTab
    ? [Typography.semiBold32_38, Typography.regular17_24]
    : [Typography.semiBold24_30, Typography.regular15_20];
  // In a window 750 high the tab's frame is at least 550 and the drawing 250; from 864 on the
  // drawing stays at 288.
  return (
    <View style={[styles.frame, isWalletTab && { minHeight: height - AROUND_TAB }]}>
      <Scene name="history" size={isWalletTab ? Math.min(288, height / 3) : 160} />
      <Text role="heading" aria-level={2} style={[title, styles.title, { color: theme.textPrimary }]}>
        {t('wallet.empty.message')}
      </Text>
      <Text style={[description, styles.description, { color: theme.textSecondary }]}>
        {t('wallet.empty.description')}
      </Text>
      <View style={styles.buttons}>
        <RoundButton title={t('wallet.actions.receive')} onPress={receive} style={styles.button} />
        {canBuy ? (
          <RoundButton
            title={t('wallet.actions.buy')}
            display="secondary"
            onPress={() => navigation.navigate('Buy')}
            style={styles.button}
          />
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { alignItems: 'center', justifyContent: 'center', paddingHorizontal: 16, paddingTop: 24 },
  title: { marginTop: 16, ...centredText },
  description: { marginTop: 8, ...centredText },
  buttons: { alignSelf: 'stretch', flexDirection: 'row', gap: 16, marginTop: 24 },
  button: { flex: 1 },
});
