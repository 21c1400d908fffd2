import { useEffect, useState } from 'react';
import { useNetwork } from '@/core/network';
import type { LedgerClient } from '@/ledger/LedgerClient.types';
import { wait } from '@/ledger/tonApp';
import { type AccountsReading, readAccounts } from './readAccounts';

/** The first accounts of the connected device, read anew for each link, and how to have them read again. */
export function useDeviceAccounts(client: LedgerClient | undefined): [AccountsReading, readAgain: () => void] {
  const { isTestnet } = useNetwork();
  const [reading, report] = useState<AccountsReading>({ state: 'loading' });
  const [round, setRound] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each round reads again.
  useEffect(() => {
    if (!client) return;
    const work = new AbortController();
    void readAccounts(client, { isTestnet, signal: work.signal, wait, report });
    return () => work.abort();
  }, [client, isTestnet, round]);

  return [reading, () => setRound((count) => count + 1)];
}
