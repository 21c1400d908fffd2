import { notifyManager, type QueryKey } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { z } from 'zod';
import { rememberLast } from '@/core/calls/rememberLast';
import { type Network, useNetwork } from '@/core/network';
import { tolerantList } from '@/core/service/schemas';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { standsHere } from '../card/directDeposit';

/** What an account of the card service holds. */
interface AccountUnit {
  symbol: string;
  decimals: number;
}

const accountsSchema = z.object({
  accounts: tolerantList(
    z.object({
      address: z.string(),
      network: z.string(),
      cryptoCurrency: z.object({ ticker: z.string(), decimals: z.number() }).optional(),
    }),
  ),
});

const cache = queryClient.getQueryCache();
const [service, , part] = queries.nuvela('').cards('public');
const isOfAccounts = (key: QueryKey) => key[0] === service && key[2] === part;

const findLists = (): readonly unknown[] =>
  cache.findAll({ predicate: ({ queryKey }) => isOfAccounts(queryKey) }).map(({ state }) => state.data);

/** The same array for as long as no list changes. Many rows ask, and the cache is large. */
let lists = findLists();
cache.subscribe(({ type, query }) => {
  if (!isOfAccounts(query.queryKey) || !['added', 'updated', 'removed'].includes(type)) return;
  const found = findLists();
  if (found.length !== lists.length || found.some((list, index) => list !== lists[index])) lists = found;
});

const subscribe = (listener: () => void) =>
  cache.subscribe(({ query }) => {
    if (isOfAccounts(query.queryKey)) notifyManager.schedule(listener);
  });

const accountsIn = rememberLast((lists: readonly unknown[], network: Network) => {
  const accounts = lists
    .flatMap((list) => accountsSchema.safeParse(list).data?.accounts ?? [])
    .filter((account) => standsHere(account, network));
  return new Map(
    accounts.map(({ address, cryptoCurrency: currency }) => [
      addressKey(address, network),
      currency && { decimals: currency.decimals, symbol: currency.ticker === 'TON' ? 'REZA' : currency.ticker },
    ]),
  );
});

/**
 * The accounts at the card service that belong to the wallets of this app, as far as they have been read: by friendly
 * address, or by Solana address. The app asks the service for no others' lists. What a contract's code is proves nothing:
 * everybody's account has the same.
 */
export const useOwnNuvelaAccounts = (): ReadonlyMap<string, AccountUnit | undefined> =>
  accountsIn(
    useSyncExternalStore(subscribe, () => lists),
    useNetwork(),
  );
