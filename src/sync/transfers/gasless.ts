import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, networkName, useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { queries } from '../cache/queries';

const gaslessConfigSchema = z.object({
  /** Masters of the jettons in which a transfer may pay its network fee. */
  gas_jettons: z.array(z.object({ master_id: z.string() })),
  relay_address: z.string(),
});
/** How a network takes transfers whose fee is paid in jettons. */
export type GaslessConfig = z.infer<typeof gaslessConfigSchema>;

export const fetchGaslessConfig = (isTestnet: boolean): Promise<GaslessConfig> =>
  getFromService(`/gasless/${networkName({ isTestnet })}/config`, gaslessConfigSchema, {
    invalid: 'Invalid gasless config response',
  });

export const gaslessConfigQuery = (network: Network) =>
  queryOptions({
    queryKey: queries.jettons.gaslessConfig(networkName(network)),
    queryFn: () => fetchGaslessConfig(network.isTestnet),
    staleTime: 60_000,
    refetchOnMount: true,
    refetchOnWindowFocus: true,
  });

/**
 * The selected network's. Undefined until it is known. Null once a first attempt has failed: nobody has to wait for the
 * relay, who could pay in coins.
 */
export function useGaslessConfig(): GaslessConfig | null | undefined {
  const query = useQuery(gaslessConfigQuery(useNetwork()));
  return query.data ?? (query.failureCount > 0 ? null : undefined);
}
