import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { type Address, parseAddress } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { FIVE_MINUTES, type Member } from './fields';

/** The nominator pools on offer for one wallet, in the network's friendly form. */
export interface StakingWalletConfig {
  pools: string[];
  recommended: string | undefined;
}

const walletConfigCodec = z.object({ pools: z.array(z.string()), recommended: z.string() });

/** What is no address is dropped alone. */
export async function fetchWalletConfig(address: string, network: Network): Promise<StakingWalletConfig> {
  const config = await getFromService(`/config/${address}`, walletConfigCodec, { invalid: 'Invalid config' });
  const keyOf = (text: string) => parseAddress(text)?.toString({ testOnly: network.isTestnet });
  return { pools: config.pools.flatMap((pool) => keyOf(pool) ?? []), recommended: keyOf(config.recommended) };
}

function stakingWalletConfigQuery(member: Member, network: Network) {
  const key = addressKey(member ?? '', network);
  return queryOptions({
    queryKey: queries.stakingWalletConfig(key),
    queryFn: key ? () => fetchWalletConfig(key, network) : skipToken,
    staleTime: FIVE_MINUTES,
    refetchOnMount: true,
    refetchOnWindowFocus: true,
  });
}

export const useStakingWalletConfig = (member: Member): StakingWalletConfig | undefined =>
  useQuery(stakingWalletConfigQuery(member, useNetwork())).data;

/** Whether a nominator pool takes the member's deposits. On testnet all do. Undefined until the service has said. */
export function useIsPoolAllowed(pool: Address | string, member: Member): boolean | undefined {
  const network = useNetwork();
  const config = useStakingWalletConfig(member);
  return network.isTestnet || config?.pools.includes(addressKey(pool, network));
}
