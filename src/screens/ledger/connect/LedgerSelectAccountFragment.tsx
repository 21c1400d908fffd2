import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { hasStatus, REFUSED } from '@/ledger/errors';
import { pathFromAccountNumber } from '@/ledger/path';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useAction } from '@/ui/components/useAction';
import { showAlert } from '@/ui/feedback/showAlert';
import { showStorageError } from '@/ui/feedback/showStorageError';
import type { AccountEntry } from './components/AccountButton';
import { LedgerAccountsList } from './components/LedgerAccountsList';
import { LedgerHint } from './components/LedgerHint';
import { StepHeader } from './components/StepHeader';
import { useDeviceAccounts } from './data/useDeviceAccounts';
import { useOnRemoval } from './data/useOnRemoval';

/** Offers the first accounts of the connected device, and adds the one that the user confirms on it. */
export const LedgerSelectAccountFragment = fragment(LedgerSelectAccountScreen);

function LedgerSelectAccountScreen() {
  const { navigateLedgerApp } = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const leaving = useLeavingSignal();
  const { tonTransport, ledgerConnection, setLedgerConnection, setAddr, reset } = useLedgerTransport();
  const [reading, readAgain] = useDeviceAccounts(tonTransport);
  const [selected, setSelected] = useState<number>();
  const [isConfirming, run] = useAction();

  const isChosen = useRef(false);
  useOnRemoval(() => isChosen.current || reset());

  async function choose({ i, addr }: AccountEntry): Promise<void> {
    if (!tonTransport) {
      showAlert(t('hardwareWallet.errors.noDevice'));
      return setLedgerConnection(undefined);
    }
    setSelected(i);
    const signer = { path: pathFromAccountNumber(i, isTestnet), publicKey: addr.publicKey };
    const answer = await tonTransport.validateAddress(signer, isTestnet).then(
      () => 'confirmed',
      (error) => (hasStatus(error, REFUSED) ? 'refused' : 'failed'),
    );
    if (leaving().aborted || answer === 'refused') return;
    // That shows a lock, a closed app, or the keys that the device has now.
    if (answer === 'failed') return readAgain();
    try {
      setAddr({ ...addr, acc: i });
    } catch {
      showStorageError();
      return;
    }
    isChosen.current = true;
    navigateLedgerApp();
  }

  return (
    <View style={styles.screen}>
      <StepHeader heading={ledgerConnection?.transport.productName} />
      <LedgerHint state={reading.state} />
      {reading.state === 'active' || reading.state === 'loading' ? (
        <LedgerAccountsList
          accs={reading.state === 'active' ? reading.accs : []}
          selected={isConfirming ? selected : undefined}
          onSelect={(acc) => run(() => choose(acc))}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
});
