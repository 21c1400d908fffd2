import { useState } from 'react';
import { getCurrentAddress } from '@/core/appState/appState';
import { type Address, parseAddress } from '@/ton/address';
import { useIsLedgerRoute } from '../../../ledger/data/useIsLedgerRoute';
import { useLedgerTransport } from '../../../ledger/data/useLedgerTransport';

/** The wallet whose transfer the screen shows: the one in use when it opened. */
export function usePreviewOwner(): Address {
  const isLedger = useIsLedgerRoute();
  const { addr } = useLedgerTransport();
  const [owner] = useState(() => (isLedger && addr && parseAddress(addr.address)) || getCurrentAddress().address);
  return owner;
}
