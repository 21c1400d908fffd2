import { useState } from 'react';
import { useAppState } from '@/core/appState/appStateAtom';
import { t } from '@/i18n/t';
import { useIsLedgerRoute } from '@/navigation/useIsLedgerRoute';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { parseAddress } from '@/ton/address';

/** The wallet that was in use when the screen opened, with the name that it has until the user gives one. */
export function useOpenedWallet() {
  const isLedger = useIsLedgerRoute();
  const ledger = useLedgerTransport();
  const { addresses, selected } = useAppState();
  const [wallet] = useState(() => {
    const address = isLedger ? parseAddress(ledger.addr?.address ?? '') : addresses[selected]?.address;
    const defaultName = isLedger ? ledger.ledgerName : `${t('common.wallet')} ${selected + 1}`;
    return address ? { address, isLedger, defaultName } : null;
  });
  return wallet;
}

export type OpenedWallet = NonNullable<ReturnType<typeof useOpenedWallet>>;
