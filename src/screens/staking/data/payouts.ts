import type { QueryKey } from '@tanstack/react-query';
import { atom } from 'jotai';
import { after } from '@/core/calls/after';
import type { Network } from '@/core/network';
import { rootStore } from '@/core/stores/rootStore';
import type { IsDue } from '@/navigation/params/transfer';
import { addressKey } from '@/sync/cache/addressKey';
import { queryClient, touch } from '@/sync/cache/queryClient';
import { FIVE_MINUTES } from '@/sync/staking/fields';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import { pendingTransactionsState } from '@/sync/transfers/pendingTransfers';
import type { Address } from '@/ton/address';

const READ_AGAIN_MS = 5000;

/** What a pool holds ready for somebody. */
export interface Payout {
  owner: Address;
  network: Network;
  /** The key of the answer that says so. */
  offer: QueryKey;
  isDue?: IsDue;
}

export const payoutKey = (owner: string, target: Address): string => `${owner} ${target.toRawString()}`;

/** Payouts that have been asked for, though the answer still offers them. */
export const askedPayoutsAtom = atom<ReadonlySet<string>>(new Set<string>());

/** The payouts whose message may still be signed. Each ends its waiting. */
const awaited = new Map<string, () => void>();

export const goesTo =
  (...targets: readonly Address[]) =>
  ({ address, messageTarget }: Pick<PendingTransaction, 'address' | 'messageTarget'>): boolean =>
    targets.some((target) => address?.equals(target) || messageTarget?.equals(target));

/**
 * The user is about to sign for a payout. Once that message has run, the payout rests until the answer that offers it has
 * changed. The service may be later than the history, where the transfer is done by then.
 */
export function restOnceAsked({ owner, network, offer }: Payout, target: Address): void {
  const store = rootStore();
  const wallet = addressKey(owner, network);
  const records = pendingTransactionsState.listAtom(wallet, network);
  const query = queryClient.getQueryCache().find({ queryKey: offer });
  if (!query) return;
  const offered = query.state.data;
  const key = payoutKey(wallet, target);
  // The user went back from an earlier one without signing.
  awaited.get(key)?.();
  const sent = () => store.get(records).filter((record) => record.status === 'sent' && goesTo(target)(record));
  const earlier = sent().map(({ id }) => id);

  const rest = () => {
    if (query.state.data !== offered) return;
    store.set(askedPayoutsAtom, (asked) => new Set(asked).add(key));
    const timer = setInterval(() => touch(query), READ_AGAIN_MS);
    const stopWaiting = after(FIVE_MINUTES, () => end());
    const stopListening = queryClient.getQueryCache().subscribe(() => query.state.data !== offered && end());
    const end = () => {
      clearInterval(timer);
      stopWaiting();
      stopListening();
      store.set(askedPayoutsAtom, (asked) => new Set([...asked].filter((other) => other !== key)));
    };
  };
  const stop = store.sub(records, () => {
    if (sent().every(({ id }) => earlier.includes(id))) return;
    stop();
    awaited.delete(key);
    rest();
  });
  awaited.set(key, stop);
}
