import { useState } from 'react';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { type Network, useNetwork } from '@/core/network';
import { parseAddress } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { entriesOf } from '../cache/pagedQuery';
import { useCachedData } from '../cache/useCachedData';
import { useFamiliarAddresses } from '../parties/useFamiliarAddresses';
import { accountHistoryQuery, type FeedEntry } from './feeds';
import { impostorsOf } from './mimics';
import { movementsOf } from './solanaMovements';

const paid = new WeakMap<FeedEntry, string[]>();

function findPaid({ type, data }: FeedEntry, solanaAddress: string, network: Network): string[] {
  if (!data) return [];
  if (type === 'solana') {
    return movementsOf(data, solanaAddress).flatMap(({ kind, address }) => (kind === 'out' ? address : []));
  }
  if (data.parsed.kind === 'in') return [];
  const targets = data.outMessages.flatMap(({ info }) => (info.type === 'internal' ? info.dest : []));
  return [data.operation.address, ...targets].filter(parseAddress).map((target) => addressKey(target, network));
}

/**
 * Gives what tells whether an address, on TON in the network's friendly form, passes for one that the user knows. On a new
 * phone the history alone says whom they have paid.
 */
export function useIsImpostor(): (key: string) => boolean {
  const network = useNetwork();
  const familiar = useFamiliarAddresses();
  // Another wallet may come into use below an open confirmation.
  const [{ tonAddressString = '', solanaAddress = '' }] = useState(useCurrentAddress());
  const history = useCachedData(accountHistoryQuery(tonAddressString, solanaAddress, network).queryKey);
  const isImpostor = impostorsOf(familiar);
  const known = entriesOf(history as Parameters<typeof entriesOf<FeedEntry>>[0]).flatMap((entry) => {
    if (!paid.has(entry)) paid.set(entry, findPaid(entry, solanaAddress, network));
    return paid.get(entry)!.filter((key) => !isImpostor(key));
  });
  return impostorsOf(new Set([...familiar, ...known]));
}
