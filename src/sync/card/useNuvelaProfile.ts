/*
 * Reads the holder's profile and polls it every 30 seconds while the account status carries a
 * token. The status only switches the query on; each request takes the token from the store
 * itself, so a newly stored one is used from the next poll.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { type Network, useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import { queries } from '../cache/queries';
import { openNuvelaToken } from './nuvelaToken';
import { polled, useOwner } from './polling';
import { accepted, postToCardService } from './postToCardService';
import { useNuvelaAccountStatus } from './useNuvelaAccountStatus';

export interface NuvelaProfile {
  userId: string;
  email?: string | null;
  phone?: string | null;
  firstName?: string | null;
  middleName?: string | null;
  lastName?: string | null;
}

export async function fetchUserProfile(token: string, isTestnet: boolean): Promise<NuvelaProfile | null> {
  const answer = await postToCardService('/v2/profile/get', { token }, isTestnet);
  // An accepted answer may lack `data`. It becomes null because a query function must not give
  // undefined.
  return accepted<{ data?: NuvelaProfile }>(answer, 'Failed to fetch user profile').data ?? null;
}

export const nuvelaProfileQuery = (address: string, { isTestnet }: Network) =>
  queryOptions({
    queryKey: queries.nuvela(address).profile,
    queryFn: async () => {
      // Raises while the device key can't be read, so the profile read before stays in the cache
      // instead of giving way to null.
      const token = openNuvelaToken(address);
      return token ? fetchUserProfile(token, isTestnet) : null;
    },
    ...polled(30_000, 5000),
  });

/** Who a wallet's holder is to the card service. Null until it is known, and while the wallet isn't enrolled. */
export function useNuvelaProfile(address: Address | string | undefined): NuvelaProfile | null {
  const owner = useOwner(address);
  const enabled = !!useNuvelaAccountStatus(owner)?.token;
  const { data } = useQuery({ ...nuvelaProfileQuery(owner, useNetwork()), enabled });
  // A query that is switched off still hands out its cached data, so `enabled` is tested again to
  // hide the profile once the token is gone.
  return (enabled && data) || null;
}
