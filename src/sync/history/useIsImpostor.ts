import { useState } from 'react';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { rememberLast } from '@/core/calls/rememberLast';
import { type Network, useNetwork } from '@/core/network';
import { parseAddress } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { readJettonTransfer } from '@/ton/contracts/jettonTransfer';
import { addressKey } from '../cache/addressKey';
import { entriesOf } from '../cache/pagedQuery';
import { useCachedData } from '../cache/useCachedData';
import { type Familiar, impostorsOf, type Payment, withPaid } from '../parties/impostors';
import { useFamiliarAddresses } from '../parties/useFamiliarAddresses';
import { accountHistoryQuery, type FeedEntry, solanaOf, storedOf, tonHistoryQuery } from './feeds';
import { isRefusal } from './formatTransactions';
import type { SolanaTransaction, StoredMessage, StoredTransaction } from './transactionRecords';

const paid = new WeakMap<StoredTransaction, Payment[]>();

function recipientOfTokens({ body }: StoredMessage): string {
  try {
    return `${readJettonTransfer(Cell.fromBase64(body))?.destination}`;
  } catch {
    return '';
  }
}

/** A relay can have the wallet pay as well: its order comes in. */
function findPaid({ parsed, operation, outMessages, time }: StoredTransaction, network: Network): Payment[] {
  const isRelayed = parsed.kind === 'in';
  const sent = isRelayed ? outMessages.filter((message) => !isRefusal(message)) : outMessages;
  // Bodies take long to read, and the entry names who got the tokens of a single message.
  const ofTokens = isRelayed || sent.length > 1 ? sent.map(recipientOfTokens) : [operation.address];
  return [...ofTokens, ...sent.flatMap(({ info }) => (info.type === 'internal' ? info.dest : []))]
    .filter(parseAddress)
    .map((target) => ({ key: addressKey(target, network), time }));
}

/**
 * Among others, whom the owner has paid in what they have signed themselves. Where somebody's tokens lie would tell more, but
 * takes long to work out.
 */
function findPartners(transaction: SolanaTransaction, owner: string): Payment[] {
  const { feePayer, nativeTransfers, accountData, timestamp: time } = transaction;
  if (feePayer !== owner) return [];
  const partners = [
    ...nativeTransfers.map(({ toUserAccount }) => toUserAccount),
    ...accountData
      .flatMap(({ tokenBalanceChanges }) => tokenBalanceChanges)
      .flatMap(({ userAccount, tokenAccount }) => [userAccount, tokenAccount]),
  ];
  return partners.map((key) => ({ key, time }));
}

type History = Parameters<typeof entriesOf<FeedEntry>>[0];

/** A payment to many asks for each of them. */
const impostorsAmong = rememberLast(
  (familiar: Familiar, joint: History, alone: History, solanaAddress: string, network: Network) => {
    const entries = [joint, alone].flatMap((history) => entriesOf(history));
    const known = entries.flatMap(storedOf).flatMap((entry) => {
      if (!paid.has(entry)) paid.set(entry, findPaid(entry, network));
      return paid.get(entry)!;
    });
    const partners = entries.flatMap(solanaOf).flatMap((entry) => findPartners(entry, solanaAddress));
    return impostorsOf(withPaid(familiar, [...known, ...partners]));
  },
);

/**
 * Gives what tells whether an address, on TON in the network's friendly form, passes for one that the user knows. On a new
 * phone the history alone says whom they have paid.
 */
export function useIsImpostor(): (key: string) => boolean {
  const network = useNetwork();
  // Another wallet may come into use below an open confirmation.
  const [{ tonAddressString = '', solanaAddress = '' }] = useState(useCurrentAddress());
  const joint = useCachedData(accountHistoryQuery(tonAddressString, solanaAddress, network).queryKey);
  const alone = useCachedData(tonHistoryQuery(tonAddressString, network).queryKey);
  return impostorsAmong(useFamiliarAddresses(), joint, alone, solanaAddress, network);
}
