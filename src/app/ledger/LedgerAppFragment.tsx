import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { useAccountOfKind } from '@/core/appState/useScreenAccount';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { LedgerAppComponent } from './LedgerAppComponent';

/** Stands in home's place while an account of a hardware wallet is selected. It needs no device. */
export const LedgerAppFragment = fragment(LedgerApp);

function LedgerApp() {
  const { navigateAndReplaceHome } = useTypedNavigation();
  const account = useAccountOfKind(true);

  // Another network lists other accounts. And a screen above may have put a software wallet in use, by importing one: it is
  // left to come to its end.
  const leaveIfOver = useEffectEvent(() => account || navigateAndReplaceHome());
  const { wallets } = useLedgerTransport();
  const isFocused = useIsFocused();
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are the times to look
  useEffect(() => void leaveIfOver(), [wallets, isFocused]);

  return account && <LedgerAppComponent address={account.address} />;
}
