import { queryOptions, type UseQueryResult, useQuery } from '@tanstack/react-query';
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

export async function fetchGaslessConfig(isTestnet: boolean): Promise<GaslessConfig> {
  const path = `/gasless/${networkName({ isTestnet })}/config`;
  const config = await getFromService(path, gaslessConfigSchema.nullish(), {
    invalid: 'Invalid gasless config response',
  });
  if (!config) throw new Error('Failed to fetch gasless config');
  return config;
}

export const gaslessConfigQuery = (network: Network) =>
  queryOptions({
    queryKey: queries.jettons.gaslessConfig(networkName(network)),
    // Without an answer nothing is offered, and nobody waits for one.
    queryFn: () => fetchGaslessConfig(network.isTestnet).catch(() => null),
    staleTime: 60_000,
    refetchOnMount: true,
    refetchOnWindowFocus: true,
  });

/** The selected network's. Its data is null after a failure. */
export const useGaslessConfig = (): UseQueryResult<GaslessConfig | null> => useQuery(gaslessConfigQuery(useNetwork()));
