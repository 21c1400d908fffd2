import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { type Address, parseAddress } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';

const contractInfoSchema = z.object({
  name: z.string(),
  kind: z
    .enum(['wallet', 'jetton-wallet', 'jetton-master', 'nft-item', 'card', 'jetton-card', 'dedust-vault'])
    .optional(),
  version: z.string().nullish(),
});
export type ContractInfo = z.infer<typeof contractInfoSchema>;

/** What kind of contract an address is. Null when the service knows nothing of it. */
const fetchContractInfo = (address: string): Promise<ContractInfo | null> =>
  getFromService(`/contract/info/${encodeURIComponent(address)}`, contractInfoSchema.nullable(), {
    invalid: `Invalid response data for ${address}`,
  });

/** Most that are unknown today are a new wallet or card account whose first payment is on its way. */
const UNKNOWN_MS = 300_000;

/** A text that is no TON address, such as a Solana one, asks nobody. */
export const contractInfoQuery = (address: Address | string, network: Network) => {
  const key = addressKey(address, network);
  return queryOptions({
    queryKey: queries.contractInfo(key),
    queryFn: parseAddress(key) ? () => fetchContractInfo(key) : skipToken,
    staleTime: ({ state }) => (state.data ? Number.POSITIVE_INFINITY : UNKNOWN_MS),
    refetchOnMount: true,
  });
};

/** Null until it is known, and without an address. */
export const useContractInfo = (address: Address | string | null | undefined): ContractInfo | null =>
  useQuery(contractInfoQuery(address ?? '', useNetwork())).data ?? null;
