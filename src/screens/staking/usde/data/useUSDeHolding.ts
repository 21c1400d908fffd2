import { usdeToNano } from '@/sync/staking/rates';
import { useLiquidUSDeStakingBalance, useLiquidUSDeStakingMember } from '@/sync/staking/usdeStake';
import type { Address } from '@/ton/address';
import { balanceOf } from '../../data/position';

const inNano = (amount: bigint | undefined) => amount && usdeToNano(amount);

/** An account's tsUSDe and what they give in USDe, both in billionths. Each is undefined until it has been read. */
export const useUSDeHolding = (owner: Address | undefined) => ({
  shares: inNano(balanceOf(useLiquidUSDeStakingMember(owner))),
  worth: inNano(useLiquidUSDeStakingBalance(owner)),
});
