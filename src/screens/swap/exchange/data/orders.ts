import { queryOptions, useQuery } from '@tanstack/react-query';
import { useAtomValue } from 'jotai';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { Currency } from '@/core/money/assets';
import { useNetwork } from '@/core/network';
import { useNewest } from '@/navigation/useNewest';
import { chainNow } from '@/sync/blocks/chainClock';
import { queries } from '@/sync/cache/queries';
import {
  type ChangellyEvents,
  changellyEventsAtom,
  expectDeposits,
  type Owner,
  removeObsoleteEvents,
} from '@/sync/exchange/marks';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { expectHint } from '@/sync/jettons/hints';
import { getSpecialJetton } from '@/sync/jettons/known';
import { fetchChangellyTransactionDetails, fetchChangellyUserTransactions, type ListFilter } from './client';

/** The wallet that the exchange's screens work for. Its address is empty while the device has none. */
export function useOwner(): Owner {
  const account = useScreenAccount();
  const { isTestnet } = useNetwork();
  return { wallet: account?.addressString ?? '', solanaAddress: account?.solanaAddress, isTestnet };
}

export async function fetchOrders(
  owner: Owner,
  filter: ListFilter = {},
  { needsAll, signal }: { needsAll?: boolean; signal?: AbortSignal } = {},
): Promise<ChangellyTransaction[]> {
  const wallet = { ton: owner.wallet, solana: owner.solanaAddress };
  const orders = await fetchChangellyUserTransactions({ wallet, needsAll, ...filter });
  // The wallet may have left the device meanwhile, and its marks with it.
  signal?.throwIfAborted();
  const ids = orders.map(({ id }) => id);
  if (Object.values(filter).every((value) => value === undefined)) removeObsoleteEvents(ids, owner);
  expectDeposits(orders, owner);
  return orders;
}

/** The orders that have brought USDT. */
const paidOut = (orders: ChangellyTransaction[] = []) =>
  orders.flatMap(({ id, status, toCurrency }) => (status === 'finished' && toCurrency === Currency.UsdTon ? id : []));

const expectsOrder = ({ wallet, isTestnet }: Owner, marks: ChangellyEvents): boolean =>
  Object.values(marks).some(
    (mark) => mark.wallet === wallet && mark.isTestnet === isTestnet && Date.parse(mark.expiresAt) > chainNow(),
  );

const POLL_MS = 5000;

/** Kept only while it is shown: an old list would offer to pay what is long over. */
const ordersQuery = (owner: Owner, marks: ChangellyEvents, filter?: ListFilter) =>
  queryOptions({
    queryKey: [...queries.changelly(owner.wallet).transactions, ...(filter ? [filter] : [])],
    async queryFn({ client, queryKey, signal }) {
      const orders = await fetchOrders(owner, filter, { signal });
      // What others brought before may be spent by now.
      const known = paidOut(client.getQueryData(queryKey));
      if (paidOut(orders).some((id) => !known.includes(id))) {
        expectHint(owner.wallet, getSpecialJetton(owner.isTestnet));
      }
      return orders;
    },
    enabled: !!owner.wallet,
    staleTime: 0,
    gcTime: 0,
    refetchOnMount: true,
    // The exchange may list a new order a moment late.
    refetchInterval: ({ state }) => (state.data?.length || expectsOrder(owner, marks) ? POLL_MS : false),
  });

export const useChangellyTransactions = (extra?: ListFilter) =>
  useQuery(ordersQuery(useOwner(), useAtomValue(changellyEventsAtom), extra));

/** The list leaves out what pays others, what is new and what has long ended. */
const unlistedOrderQuery = (id: string, { wallet }: Owner) =>
  queryOptions({
    queryKey: [...queries.changelly(wallet).transactions, id],
    queryFn: (): Promise<ChangellyTransaction | null> => fetchChangellyTransactionDetails({ transactionId: id }),
    // Whoever opens an order has just read it.
    initialData: null,
    staleTime: POLL_MS,
    gcTime: 0,
    refetchInterval: POLL_MS,
  });

/** The order of a route as it is now. Whoever comes back from paying it elsewhere must not be asked to pay again. */
export function useFollowedOrder(given: ChangellyTransaction): ChangellyTransaction {
  const list = useChangellyTransactions();
  const listed = list.data?.find(({ id }) => id === given.id);
  const unlisted = useQuery({ ...unlistedOrderQuery(given.id, useOwner()), enabled: !listed });
  // Once the order has left the list, what was read before it came there is out of date.
  const isCurrent = unlisted.dataUpdatedAt >= list.dataUpdatedAt;
  return useNewest(given, listed ?? ((isCurrent && unlisted.data) || undefined));
}

/** What is signed at the last moment has to arrive before the order ends: Solana takes a transaction for a minute and a half. */
const DEPOSIT_TAKES_MS = 120_000;

/** In Unix seconds. An `expiresAt` that is no date has passed. */
export const payableUntil = (expiresAt: string): number =>
  Math.max(Math.floor((Date.parse(expiresAt) - DEPOSIT_TAKES_MS) / 1000), 0) || 0;
