/*
 * Lists the accounts of the device that can still be added, as buttons with their balances. The
 * addresses go to `useAccountsLite`, and the states it returns are joined back to them by address.
 * Until the first state arrives, three placeholder cards fill the list.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useAccountsLite } from '@/sync/chain/accountLite';
import { parseAddress } from '@/ton/address';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { DeviceAccount } from '../data/readAccounts';
import { AccountButton, type AccountEntry } from './AccountButton';

interface LedgerAccountsListProps {
  /** By their number on the device. Empty while they are read. */
  accs: readonly DeviceAccount[];
  /** The number of the account that the device is showing. */
  selected?: number;
  onSelect: (acc: AccountEntry) => void;
}

/** The accounts that aren't added yet, each from when its balance is known. */
export function LedgerAccountsList({ accs, selected, onSelect }: LedgerAccountsListProps) {
  const { bottom } = useSafeAreaInsets();
  const { isTestnet } = useNetwork();
  const [bounceable] = useBounceableWalletFormat();
  // A text that can't be parsed leaves an empty entry here, hence the `one?.` in the comparison
  // below.
  const added = useLedgerTransport().wallets.map(({ address }) => parseAddress(address));
  const states = useAccountsLite(accs.map(({ address }) => address));

  // `i` is the position in `accs`, not in the result, so it stays the number on the device when
  // rows drop out. If accounts 0 and 2 of four are already added, the entries carry 1 and 3.
  const entries = accs.flatMap(({ address, publicKey }, i): AccountEntry[] => {
    const state = states.find((one) => one.address.equals(address));
    if (!state || added.some((one) => one?.equals(address))) return [];
    // The text form follows the network and the user's format. The comparisons above use parsed
    // addresses, so neither can make one account look like two.
    const addr = { address: address.toString({ testOnly: isTestnet, bounceable }), publicKey };
    return [{ i, addr, balance: BigInt(state.data.balance.coins) }];
  });
  // The test is on `states`, not on `entries`: when all the accounts are added already, the list
  // is empty instead of seeming to load for good.
  return (
    <ScrollView contentContainerStyle={[styles.list, { paddingBottom: bottom + 72 }]}>
      {states.length === 0
        ? [0, 1, 2].map((key) => <LoadingCard key={key} />)
        : entries.map((acc) => <AccountButton key={acc.i} acc={acc} onSelect={onSelect} loadingAcc={selected} />)}
    </ScrollView>
  );
}

function LoadingCard() {
  const theme = useTheme();
  const bar = [styles.bar, { backgroundColor: theme.elevation }];
  return (
    <View style={[styles.card, { backgroundColor: theme.surfaceOnElevation }]} aria-hidden>
      <View style={[bar, styles.first]} />
      <View style={[bar, styles.second]} />
    </View>
  );
}

const styles = StyleSheet.create({
  list: { paddingHorizontal: 16 },
  card: {
    height: ASSET_ITEM_HEIGHT,
    justifyContent: 'center',
    gap: 8,
    padding: 20,
    marginVertical: 8,
    borderRadius: 20,
  },
  bar: { borderRadius: 16 },
  first: { height: 16, width: '45%' },
  second: { height: 24, width: '60%' },
});
