/*
 * Shows the selected wallet with its balance, sync state, prices and tokens, on the app's real
 * hooks but without its navigator. The switches change the wallet and the network, and the parts
 * below read both through hooks of their own, so nothing is handed down as props. The query client
 * is put on `globalThis`, so the cache can be read or filled from outside. The balance sits in a
 * `Counted`, which records its redraws by name.
 */
import { hydrate, type QueryClient } from '@tanstack/react-query';
import { registerRootComponent } from 'expo';
import '@/app/setUp';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { App } from '@/app/App';
import { useAppState, useSelectedAccount } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { parseWithBigints } from '@/core/stores/json';
import { useWalletName } from '@/i18n/useWalletName';
import { useSetAppState } from '@/sync/accounts/saveAccounts';
import { useSetNetwork } from '@/sync/accounts/switchNetwork';
import { useBlocksWatcher } from '@/sync/blocks/useBlocksWatcher';
import { useSyncState } from '@/sync/blocks/useSyncState';
import { queryClient } from '@/sync/cache/queryClient';
import { useAccountLite } from '@/sync/chain/accountLite';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { PriceComponent } from '@/ui/format/PriceComponent';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Chip } from './gallery/Chip';
import { Counted } from './sync/Counted';
import { Currencies, Market, Parties } from './sync/Prices';
import { JettonWallets, Tokens } from './sync/Tokens';

declare global {
  var cache: { queryClient: QueryClient; parse: typeof parseWithBigints; hydrate: typeof hydrate };
}
// Runs while the module loads, before the page is registered, so the cache can be reached before
// the first draw. It is the very client that the app's modules import, not a second one.
globalThis.cache = { queryClient, parse: parseWithBigints, hydrate };

/** The selected wallet, in the navigator's place. */
function Wallet() {
  // The account may be missing. The card is still drawn then, with an empty address line, since
  // `account?.addressString` gives undefined.
  const theme = useTheme();
  const { walletName } = useWalletName();
  const account = useSelectedAccount();
  return (
    <View style={[styles.card, { backgroundColor: theme.backgroundUnchangeable }]}>
      <View style={styles.header}>
        <Text style={[Typography.semiBold17_24, { color: theme.textUnchangeable }]}>{walletName}</Text>
        <SyncState />
      </View>
      <Counted name="balance">
        <Balance />
      </Counted>
      <Text selectable style={[Typography.regular13_18, styles.address, { color: theme.textUnchangeable }]}>
        {account?.addressString}
      </Text>
    </View>
  );
}

function Balance() {
  const theme = useTheme();
  // Undefined means that no balance is known yet, which is not the same as zero. The checks below
  // compare with undefined for that reason: `0n` is falsy, and a plain truth test would show an
  // empty wallet as a dash without a price.
  const balance = useAccountLite(useSelectedAccount()?.address)?.balance;
  return (
    <View style={styles.balance}>
      <Text role="status" aria-label="Balance" style={[Typography.semiBold32_38, { color: theme.textUnchangeable }]}>
        {balance === undefined ? '–' : <ValueComponent value={balance} precision={4} />} {NATIVE_DISPLAY_SYMBOL}
      </Text>
      <View role="status" aria-label="Value">
        {balance !== undefined && (
          <PriceComponent amount={balance} theme={theme} textStyle={{ color: theme.textUnchangeable }} />
        )}
      </View>
    </View>
  );
}

/**
 * The hook is called here rather than in `Wallet`, so a change of the sync state redraws this text
 * and not the whole card. It also stays outside the `Counted` around the balance and adds nothing
 * to that count.
 */
function SyncState() {
  const theme = useTheme();
  return (
    <Text role="status" aria-label="Sync" style={[Typography.regular15_20, { color: theme.textSecondary }]}>
      {useSyncState()}
    </Text>
  );
}

/**
 * The wallet chips are labelled by position, from 1, while `selected` is an index from 0: pressing
 * "Wallet 2" stores 1. The spread keeps the list of addresses as it is, and the network flag goes
 * along with the new state. The chips take their keys from the raw address, which doesn't depend
 * on the position.
 */
function Switches() {
  const { isTestnet } = useNetwork();
  const setNetwork = useSetNetwork();
  const state = useAppState();
  const setAppState = useSetAppState();
  return (
    <>
      <View role="tablist" aria-label="Wallet" style={styles.chips}>
        {state.addresses.map(({ address }, index) => (
          <Chip
            key={address.toRawString()}
            text={`Wallet ${index + 1}`}
            onPress={() => setAppState({ ...state, selected: index }, isTestnet)}
            selected={index === state.selected}
          />
        ))}
      </View>
      <View role="tablist" aria-label="Network" style={styles.chips}>
        <Chip text="Mainnet" onPress={() => setNetwork('mainnet')} selected={!isTestnet} />
        <Chip text="Testnet" onPress={() => setNetwork('testnet')} selected={isTestnet} />
      </View>
    </>
  );
}

/**
 * The blocks watcher is started here, once for the whole page, and not in the parts that show
 * chain data.
 */
function Page() {
  useBlocksWatcher();
  return (
    <ScrollView style={{ backgroundColor: useTheme().backgroundPrimary }} contentContainerStyle={styles.page}>
      <Wallet />
      <Switches />
      <Currencies />
      <Market />
      <Tokens />
      <JettonWallets />
      <Parties />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { paddingBottom: 32, gap: 12 },
  card: { padding: 16, borderBottomStartRadius: 20, borderBottomEndRadius: 20 },
  header: { flexDirection: 'row', justifyContent: 'space-between' },
  balance: { marginTop: 40, alignItems: 'center', gap: 8 },
  address: { marginTop: 24, paddingHorizontal: 48, textAlign: 'center', opacity: 0.7 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingHorizontal: 16 },
});

registerRootComponent(() => (
  <App>
    <Page />
  </App>
));
