import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { getFromService } from '@/core/service/serviceApi';
import { type Address, parseAddress } from '@/ton/address';
import { queries } from '../cache/queries';
import { fetchOrKnown } from '../cache/queryClient';

export const serverConfigCodec = z.looseObject({
  wallets: z.looseObject({
    /** Addresses to which a transfer is marked as restricted. */
    restrict_send: z.array(z.string()),
    /** Addresses whose transfers are marked as spam. */
    spam: z.array(z.string()),
  }),
});
export type ServerConfig = z.infer<typeof serverConfigCodec>;

const fetchConfig = (): Promise<ServerConfig> =>
  getFromService('/config', serverConfigCodec, { timeout: 10_000, invalid: 'Invalid config' });

const serverConfigQuery = queryOptions({
  queryKey: queries.serverConfig(),
  queryFn: fetchConfig,
  staleTime: 3_600_000,
  refetchOnMount: true,
  refetchOnWindowFocus: true,
});

export const useServerConfig = () => useQuery(serverConfigQuery);

/** Whether the maker lists exactly this address text as spam. False until the list is known. */
export const useIsSpamWallet = (address: string): boolean =>
  useServerConfig().data?.wallets.spam.includes(address) ?? false;

/** Tells of an address whether the maker advises against sending there. Undefined while no list has ever been read. */
export async function fetchRestriction(): Promise<((address: Address) => boolean) | undefined> {
  const config = await fetchOrKnown({ ...serverConfigQuery, staleTime: 0 });
  // An entry that can't be read matches none.
  const restricted = config?.wallets.restrict_send.map(parseAddress);
  return restricted && ((address) => restricted.some((listed) => listed?.equals(address)));
}
