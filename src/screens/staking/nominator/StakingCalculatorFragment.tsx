/*
 * Chooses between two calculators by the pool in the route. Each reads its pool's terms, yield and
 * the account's balance, and hands them to the shared `Calculator`, which calls back for an
 * estimate of an amount. Topping up turns the typed text into an amount for the matching transfer
 * form, which replaces the calculator in the navigation.
 */
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { addressKey } from '@/sync/cache/addressKey';
import { liquidPoolKey, useLiquidStaking, useLiquidStakingBalance } from '@/sync/staking/liquidPool';
import { useStakingPool } from '@/sync/staking/nominatorPool';
import { useIsPoolAllowed } from '@/sync/staking/walletConfig';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { balanceOf } from '../data/position';
import { topUpFor } from '../data/terms';
import { useExpectedApy, useStakingApy } from '../data/yields';
import { Calculator } from '../form/components/Calculator';
import { StakingCalcComponent } from '../form/components/estimates';
import { ForAccount } from '../form/components/FormFrame';
import { validAmount } from '../form/data/amounts';

/** What REZA would earn in a nominator pool or in the liquid one. */
export const StakingCalculatorFragment = fragment(StakingCalculator);

function StakingCalculator() {
  const network = useNetwork();
  // The target is turned into a key first, because `liquidPoolKey` gives a key to compare with.
  const isLiquid = addressKey(useParams<'StakingCalculator'>().target, network) === liquidPoolKey(network);
  // Two components and not one with a condition, since each calls its own set of hooks.
  return <ForAccount Form={isLiquid ? LiquidCalculator : NominatorCalculator} />;
}

function NominatorCalculator({ account: { address, isLedger } }: { account: ScreenAccount }) {
  const { navigateStakingTransfer } = useTypedNavigation();
  const target = addressKey(useParams<'StakingCalculator'>().target, useNetwork());
  const pool = useStakingPool(target, address);
  const terms = pool?.params;
  const apy = useExpectedApy(target);
  // Decides only whether topping up is offered. The estimates work for a pool that isn't allowed
  // too.
  const isAllowed = useIsPoolAllowed(target, address);
  // Text that is no valid amount reaches `topUpFor` as undefined. Terms may be undefined as well,
  // if the pool hasn't been read.
  const topUp = (text: string) =>
    navigateStakingTransfer(
      { target, action: 'top_up', amount: String(topUpFor(validAmount(text), terms)) },
      { ledger: isLedger, replace: true },
    );
  // No estimate appears before the terms are there, as the pool's fee is part of it.
  return (
    <Calculator
      symbol={NATIVE_DISPLAY_SYMBOL}
      balance={balanceOf(pool?.member)}
      estimate={(amount) => terms && <StakingCalcComponent amount={amount} apy={apy} fee={terms.poolFee} />}
      onTopUp={isAllowed ? topUp : undefined}
    />
  );
}

function LiquidCalculator({ account: { address, isLedger } }: { account: ScreenAccount }) {
  const { navigateLiquidStakingTransfer } = useTypedNavigation();
  const terms = useLiquidStaking()?.extras;
  const apy = useStakingApy()?.apy;
  // What the shares are worth, not their number, because the calculator shows it under the native
  // symbol.
  const balance = useLiquidStakingBalance(address);
  const topUp = (text: string) =>
    navigateLiquidStakingTransfer(
      { action: 'top_up', amount: String(topUpFor(validAmount(text), terms)) },
      { ledger: isLedger, replace: true },
    );
  // Unlike a nominator pool, the liquid one has no test of who is allowed, so topping up is
  // offered to each account.
  return (
    <Calculator
      symbol={NATIVE_DISPLAY_SYMBOL}
      balance={balance}
      estimate={(amount) => terms && <StakingCalcComponent amount={amount} apy={apy} fee={terms.poolFee} />}
      onTopUp={topUp}
    />
  );
}
