/*
 * Draws the USDe vault as a row among the staking pools, with its rate and a member's shares, and
 * opens the vault's screen when pressed. The vault goes by the address of its tsUSDe master, and
 * the Ledger flag chooses between two routes.
 */
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useEthena, useUSDeStakingApy } from '@/sync/prices/usde';
import type { Address } from '@/ton/address';
import { Holding } from '../../components/Holding';
import { PoolRow } from '../../components/PoolRow';
import { poolLine } from '../../data/apyText';
import { useUSDeHolding } from '../data/useUSDeHolding';

interface LiquidUSDeStakingPoolProps {
  member: Address;
  isLedger?: boolean;
  /** In the list of pools it stands on a card. */
  isListed?: boolean;
}

/** The row of the USDe vault, with a member's shares. */
export function LiquidUSDeStakingPool({ member, isLedger, isListed }: LiquidUSDeStakingPoolProps) {
  const { isTestnet } = useNetwork();
  const { navigate } = useTypedNavigation();
  // Written in the form of the current network. The same text goes to the row and to its line, so
  // that both speak of one pool.
  const pool = useEthena().tsMinter.toString({ testOnly: isTestnet });
  const apy = useUSDeStakingApy()?.apy;
  // Shares that are unread or 0n leave the end of the row empty.
  const { shares, worth } = useUSDeHolding(member);
  return (
    <PoolRow
      pool={pool}
      line={poolLine({ pool, apy })}
      end={
        shares ? <Holding amount={shares} symbol="tsUSDe" precision={2} worth={{ amount: worth, priceUSD: 1 }} /> : null
      }
      isInset={isListed}
      onPress={() => navigate(isLedger ? 'LedgerLiquidUSDeStaking' : 'LiquidUSDeStaking')}
    />
  );
}
