/*
 * Reads accounts from the connected device and lets the user pick one, which the device must then
 * confirm. A confirmed account is stored and selected, and the app moves on with the connection
 * kept. Leaving in another way resets the connection. If the connection is lost meanwhile, the
 * screen says so and closes. The ref isOver separates these endings, so that one doesn't set off
 * another.
 */
import { useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { hasStatus, REFUSED } from '@/ledger/errors';
import { pathFromAccountNumber } from '@/ledger/path';
import { fragment } from '@/navigation/fragment';
import { closeScreen } from '@/navigation/navigate';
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
  const { base, navigateLedgerApp } = useTypedNavigation();
  const { key } = useRoute();
  const { isTestnet } = useNetwork();
  const leaving = useLeavingSignal();
  const { tonTransport, ledgerConnection, setAddr, reset } = useLedgerTransport();
  const [reading, readAgain] = useDeviceAccounts(tonTransport);
  const [selected, setSelected] = useState<number>();
  const [isConfirming, run] = useAction();

  /** An account is chosen, or the user goes back. */
  const isOver = useRef(false);
  // The mark is set before the reset, which itself ends the connection and would otherwise look
  // like a lost device.
  useOnRemoval(() => {
    if (isOver.current) return;
    isOver.current = true;
    reset();
  });

  // Keeps the value of the first render, so that a screen opened without a device doesn't report a
  // loss.
  const [wasConnected] = useState(!!tonTransport);
  const isLost = wasConnected && !tonTransport;
  // Stays silent once the screen is over, as the connection may then end for a good reason.
  const searchAgain = useEffectEvent(() => {
    if (isOver.current) return;
    showAlert(t('hardwareWallet.errors.noDevice'));
    closeScreen(base, key);
  });
  useEffect(() => {
    if (isLost) searchAgain();
  }, [isLost]);

  async function choose({ i, addr }: AccountEntry): Promise<void> {
    if (!tonTransport) return;
    // The row shows as busy while the action runs. The number may stay afterwards, since it is
    // passed on just during the action.
    setSelected(i);
    const signer = { path: pathFromAccountNumber(i, isTestnet), publicKey: addr.publicKey };
    // Both outcomes become words, so a refusal on the device isn't thrown as an error.
    const answer = await tonTransport.validateAddress(signer, isTestnet).then(
      () => 'confirmed',
      (error) => (hasStatus(error, REFUSED) ? 'refused' : 'failed'),
    );
    // After a refusal the list is simply free for another choice.
    if (leaving().aborted || answer === 'refused') return;
    // That shows a lock, a closed app, or the keys that the device has now.
    if (answer === 'failed') return readAgain();
    // Storing can throw. The user then stays here, still connected, and can choose again.
    try {
      setAddr({ ...addr, acc: i });
    } catch {
      showStorageError();
      return;
    }
    // Marked before moving on, so that a later removal of this screen leaves the connection alone.
    isOver.current = true;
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
