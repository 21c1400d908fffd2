/*
 * Puts together the screen of the liquid pool for one account. The account's address drives the
 * reads of its shares and of their worth, while the pool's status brings the terms, the withdrawal
 * rate and the cycle. Each read may still be undefined when the screen first renders, so the frame
 * and cards get undefined values or are left out until then. From here the user goes on to the
 * top-up form, the choice of how to withdraw, or the calculator.
 */
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { refreshInUse } from '@/sync/cache/refreshInUse';
import { getLiquidStakingAddress } from '@/sync/parties/knownPools';
import { liquidKeys, liquidPoolKey, useLiquidStaking, useLiquidStakingBalance } from '@/sync/staking/liquidPool';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { PoolFrame } from '../components/PoolFrame';
import { ApyPill, PricePill } from '../components/pills';
import { StakingCycle } from '../components/StakingCycle';
import { minimumTopUp } from '../data/terms';
import { useLiquidApy } from '../data/yields';
import { LiquidStakingMember } from './components/LiquidStakingMember';
import { LiquidStakingPendingComponent } from './components/LiquidStakingPendingComponent';
import { nextCycleOf } from './data/requests';
import { useShares } from './data/useShares';

/** An account's shares of the liquid pool, and its requests to get REZA for them. */
export const LiquidStakingFragment = fragment(LiquidStakingScreen);

function LiquidStakingScreen() {
  const network = useNetwork();
  const navigation = useTypedNavigation();
  const account = useScreenAccount();
  const owner = account?.address;
  const ledger = account?.isLedger ?? false;
  const pool = getLiquidStakingAddress(network.isTestnet);
  const status = useLiquidStaking();
  const apy = useLiquidApy();

  // Two measures of one holding: `shares` counts daROD and decides whether a withdrawal is
  // offered, `worth` is the amount shown under the native symbol.
  const shares = useShares(owner);
  const worth = useLiquidStakingBalance(owner);
  // The route carries the amount as text, which the transfer form reads back into its first field.
  const topUp = () =>
    navigation.navigateLiquidStakingTransfer(
      { amount: `${minimumTopUp(status?.extras)}`, action: 'top_up' },
      { ledger },
    );
  const calculate = () => navigation.navigateStakingCalculator({ target: liquidPoolKey(network) }, ledger);

  // Both 0n and undefined shares are falsy, so withdrawing is offered only to an account known to
  // hold some.
  return (
    <PoolFrame
      pool={pool}
      amount={worth}
      symbol={NATIVE_DISPLAY_SYMBOL}
      pills={
        <>
          <PricePill amount={worth} />
          <ApyPill apy={apy} />
        </>
      }
      addressEnd={5}
      onTopUp={topUp}
      onWithdraw={shares ? () => navigation.navigateLiquidWithdrawAction(ledger) : undefined}
      onCalculate={calculate}
      refresh={() => refreshInUse(null, liquidKeys(owner, network))}
      lead={status ? <StakingCycle stakeUntil={nextCycleOf(status.extras)} locked /> : null}
    >
      {owner ? <LiquidStakingPendingComponent member={owner} isLedger={ledger} /> : null}
      <LiquidStakingMember balance={shares} rateWithdraw={status?.rateWithdraw} />
    </PoolFrame>
  );
}
