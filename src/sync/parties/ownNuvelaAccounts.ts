import { notifyManager, type QueryKey } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { z } from 'zod';
import { rememberLast } from '@/core/calls/rememberLast';
import { type Network, useNetwork } from '@/core/network';
import { tolerantList } from '@/core/service/schemas';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { accountSchema, type GeneralNuvelaAccount } from '../card/cardRecords';
import { standsHere } from '../card/directDeposit';

const accountsSchema = z.object({ accounts: tolerantList(accountSchema) });

type OwnAccounts = ReadonlyMap<string, GeneralNuvelaAccount>;

const cache = queryClient.getQueryCache();
const [service, , part] = queries.nuvela('').cards('public');
const isOfAccounts = (key: QueryKey) => key[0] === service && key[2] === part;

/** The newest last. A wallet that has signed in leaves its public list behind. */
const findLists = (): readonly unknown[] =>
  cache
    .findAll({ predicate: ({ queryKey }) => isOfAccounts(queryKey) })
    .sort((one, other) => one.state.dataUpdatedAt - other.state.dataUpdatedAt)
    .map(({ state }) => state.data);

/** The same array for as long as no list changes. Many rows ask, and the cache is large. */
let lists = findLists();
cache.subscribe(({ type, query }) => {
  if (!isOfAccounts(query.queryKey) || !['added', 'updated', 'removed'].includes(type)) return;
  const found = findLists();
  if (found.length !== lists.length || found.some((list) => !lists.includes(list))) lists = found;
});

const subscribe = (listener: () => void) =>
  cache.subscribe(({ query }) => {
    if (isOfAccounts(query.queryKey)) notifyManager.schedule(listener);
  });

const accountsIn = rememberLast((lists: readonly unknown[], network: Network): OwnAccounts => {
  const accounts = lists.flatMap((list) => accountsSchema.safeParse(list).data?.accounts ?? []);
  return new Map(
    accounts.flatMap((account) =>
      account.address && standsHere(account, network) ? [[addressKey(account.address, network), account]] : [],
    ),
  );
});

/**
 * The accounts at the card service that belong to the wallets of this app, as far as they have been read: by friendly
 * address, or by Solana address. The app asks the service for no others' lists. What a contract's code is proves nothing:
 * everybody's account has the same.
 */
export const useOwnNuvelaAccounts = (): OwnAccounts =>
  accountsIn(
    useSyncExternalStore(subscribe, () => lists),
    useNetwork(),
  );
