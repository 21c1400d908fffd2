import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { type Address, parseAddress } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { knownNominatorPools } from '../parties/knownPools';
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

/** Null while the service can't be asked, and undefined until that is known. */
export function useStakingWalletConfig(member: Member): StakingWalletConfig | null | undefined {
  const { data, failureCount } = useQuery(stakingWalletConfigQuery(member, useNetwork()));
  return data ?? (failureCount > 0 ? null : undefined);
}

/**
 * Whether a nominator pool takes the member's deposits. On testnet all do. Undefined until the service has said; without it,
 * the pools that are open to everybody do.
 */
export function useIsPoolAllowed(pool: Address | string, member: Member): boolean | undefined {
  const network = useNetwork();
  const config = useStakingWalletConfig(member);
  const key = addressKey(pool, network);
  if (network.isTestnet) return true;
  if (config) return config.pools.includes(key);
  const known = knownNominatorPools(network.isTestnet).get(key);
  return (config === null && known && !known.restricted) || undefined;
}
