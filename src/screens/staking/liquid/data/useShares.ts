import { useNetwork } from '@/core/network';
import { useJetton } from '@/sync/jettons/useJetton';
import { getLiquidStakingAddress } from '@/sync/parties/knownPools';
import { useLiquidStakingMember } from '@/sync/staking/liquidPool';
import type { Address } from '@/ton/address';
import { balanceOf } from '../../data/position';

/** The owner's daROD. They are a token as well, which the chain knows. Undefined until they have been read. */
export function useShares(owner: Address | undefined): bigint | undefined {
  const master = getLiquidStakingAddress(useNetwork().isTestnet);
  const token = useJetton({ owner, master });
  return balanceOf(useLiquidStakingMember(owner)) ?? token?.balance;
}
