import { useState } from 'react';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { type Network, useNetwork } from '@/core/network';
import { parseAddress } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { useFamiliarAddresses } from '../parties/useFamiliarAddresses';
import { impostorsOf, withPaid } from './mimics';
import type { StoredTransaction } from './transactionRecords';
import { useReadHistories } from './useFormatContext';

const paid = new WeakMap<StoredTransaction, string[]>();

function findPaid({ parsed, operation, outMessages }: StoredTransaction, network: Network): string[] {
  if (parsed.kind === 'in') return [];
  const targets = outMessages.flatMap(({ info }) => (info.type === 'internal' ? info.dest : []));
  return [operation.address, ...targets].filter(parseAddress).map((target) => addressKey(target, network));
}

/**
 * Gives what tells whether an address, on TON in the network's friendly form, passes for one that the user knows. On a new
 * phone the history alone says whom they have paid; Solana's would take too long to read.
 */
export function useIsImpostor(): (key: string) => boolean {
  const network = useNetwork();
  const familiar = useFamiliarAddresses();
  // Another wallet may come into use below an open confirmation.
  const [{ tonAddressString = '' }] = useState(useCurrentAddress());
  const known = useReadHistories(tonAddressString)
    .flat()
    .flatMap((entry) => {
      if (!paid.has(entry)) paid.set(entry, findPaid(entry, network));
      return paid.get(entry)!;
    });
  return impostorsOf(withPaid(familiar, known));
}
