/*
 * Asks the maker's register whether an address belongs to a service, and shares the answer through
 * the query cache. The address is first turned into its key for the network, which both names the
 * cache entry and is sent to the service. The hook reads this query for the selected network.
 */
import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, useNetwork } from '@/core/network';
import { postToService } from '@/core/service/serviceApi';
import type { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';

const answerSchema = z.object({
  ok: z.boolean(),
  found: z.boolean(),
  address: z.string().optional(),
  service: z.enum(['nuvela', 'changelly', 'postcash']).optional(),
  type: z.string().optional(),
  icon: z.string().optional(),
});

/** Whether an address belongs to a service that the maker's register knows. */
export type ServiceAddressCheck = { found: false } | ({ found: true } & Omit<z.infer<typeof answerSchema>, 'ok'>);

/**
 * Throws when `ok` is false, so that a failed check is not cached as "not found".
 */
export async function fetchServiceAddressCheck(address: string): Promise<ServiceAddressCheck> {
  const invalid = `Invalid response data for ${address}`;
  const { ok, found, ...entry } = await postToService('/service-address/check', { address }, answerSchema, { invalid });
  if (!ok) throw new Error(`Service address check failed for ${address}`);
  // Without a find the other fields are dropped, even if the answer has some.
  return found ? { found, ...entry } : { found };
}

/**
 * An empty key skips the request, and the data stays undefined. An answer counts as fresh for five
 * minutes (300,000 ms); a later mount asks again.
 */
export const serviceAddressQuery = (address: Address | string, network: Network) => {
  const key = addressKey(address, network);
  return queryOptions({
    queryKey: queries.serviceAddress(key),
    queryFn: key ? () => fetchServiceAddressCheck(key) : skipToken,
    staleTime: 300_000,
    refetchOnMount: true,
  });
};

/** Null until it is known, and without an address. */
export const useServiceAddressCheck = (address: Address | string | null | undefined): ServiceAddressCheck | null =>
  useQuery(serviceAddressQuery(address ?? '', useNetwork())).data ?? null;
