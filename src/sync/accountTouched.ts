/*
 * Turns an account into its friendly address text for the given network, since the cache key is
 * built from that text, and invalidates the queries beneath it.
 */
import type { Network } from '@/core/network';
import { Address } from '@/ton/address';
import { queries } from './queries';
import { queryClient } from './queryClient';

/** Has what is known about an account fetched again. */
export async function onAccountTouched(account: Address | string, { isTestnet }: Network): Promise<void> {
  const address = Address.isAddress(account) ? account : Address.parse(account);
  await queryClient.invalidateQueries({ queryKey: queries.account(address.toString({ testOnly: isTestnet })).all });
}
