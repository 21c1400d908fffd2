import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { liquidPoolKey, useLiquidStaking, useLiquidStakingBalance } from '@/sync/staking/liquidPool';
import type { Address } from '@/ton/address';
import { Holding } from '../../components/Holding';
import { PoolRow } from '../../components/PoolRow';
import { poolLine } from '../../data/apyText';
import { useLiquidApy } from '../../data/yields';
import { nextCycleOf } from '../data/requests';

interface LiquidStakingPoolProps {
  member: Address;
  isLedger?: boolean;
  /** In the list of pools it stands on a card, and counts down to its next cycle. */
  isListed?: boolean;
}

/** The row of the liquid pool, with what a member's shares are worth. */
export function LiquidStakingPool({ member, isLedger, isListed }: LiquidStakingPoolProps) {
  const { navigate } = useTypedNavigation();
  const pool = liquidPoolKey(useNetwork());
  const extras = useLiquidStaking()?.extras;
  const holding = useLiquidStakingBalance(member);
  const apy = useLiquidApy();
  return (
    <PoolRow
      pool={pool}
      line={poolLine({ pool, apy, poolFee: extras?.poolFee })}
      end={holding ? <Holding amount={holding} precision={3} /> : null}
      stakeUntil={isListed && extras ? nextCycleOf(extras) : undefined}
      isInset={isListed}
      onPress={() => navigate(isLedger ? 'LedgerLiquidStaking' : 'LiquidStaking')}
    />
  );
}
