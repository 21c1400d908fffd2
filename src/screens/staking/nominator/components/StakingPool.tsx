import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useStakingPoolParams, useStakingPoolStatus } from '@/sync/staking/nominatorPool';
import { Holding } from '../../components/Holding';
import { PoolRow } from '../../components/PoolRow';
import { netApy, poolLine } from '../../data/apyText';
import { usePoolApy } from '../../data/yields';

interface StakingPoolProps {
  /** As the known pools are keyed. */
  pool: string;
  /** Nanotons. */
  balance: bigint;
  isLedger?: boolean;
  /** In the list of pools it stands on a card, and counts down to its next cycle. */
  isListed?: boolean;
}

/** The row of a nominator pool. */
export function StakingPool({ pool, balance, isLedger, isListed }: StakingPoolProps) {
  const { navigateStakingPool } = useTypedNavigation();
  const poolFee = useStakingPoolParams(pool)?.poolFee;
  const stakeUntil = useStakingPoolStatus(pool)?.proxyStakeUntil;
  const apy = netApy(usePoolApy(pool), poolFee);
  return (
    <PoolRow
      pool={pool}
      line={poolLine({ pool, apy, poolFee })}
      end={balance ? <Holding amount={balance} precision={3} /> : null}
      stakeUntil={isListed ? stakeUntil : undefined}
      isInset={isListed}
      onPress={() => navigateStakingPool({ pool }, { ledger: isLedger })}
    />
  );
}
