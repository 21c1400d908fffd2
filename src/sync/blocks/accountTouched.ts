/*
 * Marks what the query cache holds about one account as out of date, without asking whether a
 * block changed it. The account is first brought into the form that query keys use, because keys
 * are compared as plain strings; then the whole cache is walked, and `touch` gets the queries that
 * belong to it.
 */
import type { Query, QueryKey } from '@tanstack/react-query';
import type { Network } from '@/core/network';
import type { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { queryClient, touch } from '../cache/queryClient';

/** Has what is known about an account read again, whatever the blocks say. */
export async function onAccountTouched(account: Address | string, network: Network): Promise<void> {
  const address = addressKey(account, network);
  for (const query of queryClient.getQueryCache().getAll() as Query[]) {
    if (belongsTo(query.queryKey, address)) touch(query);
  }
}

/**
 * The place of the address depends on the key's first part. Families not listed here belong to no
 * account and are left alone.
 */
function belongsTo(key: QueryKey, address: string): boolean {
  const [family, kind, third, fourth] = key;
  switch (family) {
    case 'account':
      return kind === address;
    case 'hints':
      return third === address;
    case 'transactions':
      return third === address || (third === 'nuvela' && fourth === address);
    case 'staking':
      // The member comes last, whatever the pool.
      return kind === 'member' && key.at(-1) === address;
  }
  return false;
}
