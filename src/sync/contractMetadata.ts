import { type UseQueryResult, useQueries, useQuery } from '@tanstack/react-query';
import { useNetwork } from '@/core/network';
import { type ContractMetadataEntry, contractMetadataQuery } from './jettons/contractMetadata';

/** What a contract is to jettons. Null until it is known, and without an address. */
export const useContractMetadata = (address: string | null | undefined): ContractMetadataEntry | null =>
  useQuery(contractMetadataQuery(address ?? '', useNetwork())).data ?? null;

/** The state of one query for each address, in the given order. */
export function useContractMetadatas(addresses: string[]): UseQueryResult<ContractMetadataEntry | null>[] {
  const network = useNetwork();
  return useQueries({ queries: addresses.map((address) => contractMetadataQuery(address, network)) });
}
