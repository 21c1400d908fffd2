import { useState } from 'react';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { type Network, useNetwork } from '@/core/network';
import { parseAddress } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { entriesOf } from '../cache/pagedQuery';
import { useCachedData } from '../cache/useCachedData';
import { impostorsOf, withPaid } from '../parties/impostors';
import { useFamiliarAddresses } from '../parties/useFamiliarAddresses';
import { accountHistoryQuery, solanaOf } from './feeds';
import type { SolanaTransaction, StoredTransaction } from './transactionRecords';
import { useReadHistories } from './useFormatContext';

const paid = new WeakMap<StoredTransaction, string[]>();

function findPaid({ parsed, operation, outMessages }: StoredTransaction, network: Network): string[] {
  if (parsed.kind === 'in') return [];
  const targets = outMessages.flatMap(({ info }) => (info.type === 'internal' ? info.dest : []));
  return [operation.address, ...targets].filter(parseAddress).map((target) => addressKey(target, network));
}

/**
 * Among others, whom the owner has paid in what they have signed themselves. Where somebody's tokens lie would tell more, but
 * takes long to work out.
 */
const findPartners = ({ feePayer, nativeTransfers, accountData }: SolanaTransaction, owner: string): string[] =>
  feePayer !== owner
    ? []
    : [
        ...nativeTransfers.map(({ toUserAccount }) => toUserAccount),
        ...accountData
          .flatMap(({ tokenBalanceChanges }) => tokenBalanceChanges)
          .flatMap(({ userAccount, tokenAccount }) => [userAccount, tokenAccount]),
      ];

/**
 * Gives what tells whether an address, on TON in the network's friendly form, passes for one that the user knows. On a new
 * phone the history alone says whom they have paid.
 */
export function useIsImpostor(): (key: string) => boolean {
  const network = useNetwork();
  const familiar = useFamiliarAddresses();
  // Another wallet may come into use below an open confirmation.
  const [{ tonAddressString = '', solanaAddress = '' }] = useState(useCurrentAddress());
  const known = useReadHistories(tonAddressString)
    .flat()
    .flatMap((entry) => {
      if (!paid.has(entry)) paid.set(entry, findPaid(entry, network));
      return paid.get(entry)!;
    });
  const joint = useCachedData(accountHistoryQuery(tonAddressString, solanaAddress, network).queryKey);
  const onSolana = entriesOf(joint).flatMap(solanaOf);
  const partners = onSolana.flatMap((transaction) => findPartners(transaction, solanaAddress));
  return impostorsOf(withPaid(familiar, [...known, ...partners]));
}
