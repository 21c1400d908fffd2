import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { clearLedgerSelected, getLedgerSelected, type LedgerWallet } from '@/core/appState/ledgerRecords';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useScreenAccount } from '@/navigation/useScreenAccount';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { LedgerAppComponent } from './LedgerAppComponent';

/** Stands in home's place while an account of a hardware wallet is selected. It needs no device. */
export const LedgerAppFragment = fragment(LedgerApp);

function LedgerApp() {
  const { navigateAndReplaceHome } = useTypedNavigation();
  const { wallets, setAddr } = useLedgerTransport();
  const account = useScreenAccount();

  const selectStored = useEffectEvent((listed: readonly LedgerWallet[]) => {
    const stored = listed.find(({ address }) => address === getLedgerSelected());
    if (stored) return setAddr(stored);
    clearLedgerSelected();
    navigateAndReplaceHome();
  });
  useEffect(() => selectStored(wallets), [wallets]);

  // A screen above may have put a software wallet in use, by importing one. Nothing is left to show here then.
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused && !getLedgerSelected()) navigateAndReplaceHome();
  }, [isFocused, navigateAndReplaceHome]);

  return account && <LedgerAppComponent address={account.address} />;
}
