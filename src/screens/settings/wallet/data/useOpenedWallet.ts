import { useState } from 'react';
import { useAppState } from '@/core/appState/appStateAtom';
import { useDefaultWalletName } from '@/i18n/useWalletName';
import { useIsLedgerRoute } from '@/navigation/useIsLedgerRoute';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { parseAddress } from '@/ton/address';

/** The wallet that was in use when the screen opened, with the name that it has until the user gives one. */
export function useOpenedWallet() {
  const isLedger = useIsLedgerRoute();
  const ledger = useLedgerTransport();
  const { addresses, selected } = useAppState();
  const defaultNameOf = useDefaultWalletName();
  const [wallet] = useState(() => {
    const address = isLedger ? parseAddress(ledger.addr?.address ?? '') : addresses[selected]?.address;
    return address ? { address, isLedger, defaultName: defaultNameOf(address) } : null;
  });
  return wallet;
}

export type OpenedWallet = NonNullable<ReturnType<typeof useOpenedWallet>>;
