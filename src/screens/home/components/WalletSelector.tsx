/*
 * Lists the accounts of the hardware wallet and the local wallets in one radio group. Which row is
 * marked depends on the account in use: its kind decides which of the two lists may hold the mark,
 * so they never show one at the same time.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAppState } from '@/core/appState/appStateAtom';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { isIos } from '@/platform/os';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { parseAddress } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { WalletItem } from '@/ui/addresses/WalletItem';
import { LedgerWalletItem } from './LedgerWalletItem';

/** Every wallet of the device: first the hardware wallet's accounts, then those that live here. */
export function WalletSelector() {
  const { isTestnet } = useNetwork();
  const [bounceableFormat] = useBounceableWalletFormat();
  const knownWallets = useKnownWallets(isTestnet);
  // An index into addresses, not an address. It may still point at a local wallet while a hardware
  // one is in use.
  const { addresses, selected } = useAppState();
  const { wallets } = useLedgerTransport();
  const inUse = useScreenAccount();
  const defaultNameOf = useDefaultWalletName();

  // Hardware rows are compared as parsed addresses, since one address can be written in several
  // forms; one that doesn't parse is left unmarked. Local rows go by index: with selected at 1 the
  // second is marked, but none is while a hardware account is in use.
  return (
    <ScrollView contentContainerStyle={styles.list}>
      <View role="radiogroup" aria-label={t('common.wallets')}>
        {wallets.map((wallet) => (
          <LedgerWalletItem
            key={wallet.address}
            ledgerWallet={wallet}
            selected={!!inUse?.isLedger && !!parseAddress(wallet.address)?.equals(inUse.address)}
          />
        ))}
        {addresses.map(({ address, version }, index) => (
          <WalletItem
            key={address.toRawString()}
            address={address}
            defaultName={defaultNameOf(address)}
            selected={!inUse?.isLedger && index === selected}
            bounceableFormat={bounceableFormat}
            isW5={version === WalletVersions.v5R1}
            isTestnet={isTestnet}
            knownWallets={knownWallets}
          />
        ))}
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { paddingHorizontal: 16, paddingTop: isIos ? 8 : 16 },
});
