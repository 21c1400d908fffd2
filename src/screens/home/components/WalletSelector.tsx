import { useNavigationState, useRoute } from '@react-navigation/native';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAppState } from '@/core/appState/appStateAtom';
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
  const { addresses, selected } = useAppState();
  const { wallets, addr } = useLedgerTransport();
  const isForLedger = useIsAboveLedger();
  const defaultNameOf = useDefaultWalletName();

  const inUse = parseAddress(addr?.address ?? '');
  return (
    <ScrollView contentContainerStyle={styles.list}>
      <View role="radiogroup" aria-label={t('common.wallets')}>
        {wallets.map((wallet, index) => (
          <LedgerWalletItem
            key={wallet.address}
            ledgerWallet={wallet}
            index={index}
            selected={isForLedger && !!inUse && !!parseAddress(wallet.address)?.equals(inUse)}
          />
        ))}
        {addresses.map(({ address, version }, index) => (
          <WalletItem
            key={address.toRawString()}
            address={address}
            defaultName={defaultNameOf(address)}
            selected={!isForLedger && index === selected}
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

/** Whether the screen below is the hardware wallet's, which then has the wallet in use. */
function useIsAboveLedger(): boolean {
  const { key } = useRoute();
  return useNavigationState(({ routes }) => {
    const below = routes[routes.findIndex((route) => route.key === key) - 1];
    return !!below?.name.startsWith('Ledger');
  });
}

const styles = StyleSheet.create({
  list: { paddingHorizontal: 16, paddingTop: isIos ? 8 : 16 },
});
