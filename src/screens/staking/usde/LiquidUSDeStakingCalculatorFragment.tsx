/*
 * Shows what a typed amount of USDe would earn and hands that amount on to a deposit. The
 * account's balance and the rate come from hooks, while the shared calculator deals with the
 * typing. Topping up opens the transfer form in place of this screen, with the amount already
 * filled in.
 */
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useUSDeStakingApy } from '@/sync/prices/usde';
import { usdeToNano } from '@/sync/staking/rates';
import { useLiquidUSDeStakingBalance } from '@/sync/staking/usdeStake';
import { Calculator } from '../form/components/Calculator';
import { Estimate } from '../form/components/estimates';
import { ForAccount } from '../form/components/FormFrame';

/** What USDe would earn in the vault. */
export const LiquidUSDeStakingCalculatorFragment = fragment(() => <ForAccount Form={USDeCalculator} />);

function USDeCalculator({ account: { address, isLedger } }: { account: ScreenAccount }) {
  const { navigateLiquidUSDeStakingTransfer } = useTypedNavigation();
  const balance = useLiquidUSDeStakingBalance(address);
  // A percentage, while the estimate takes a fraction: an apy of 12 is passed on as 0.12. Until it
  // has been read, undefined goes through the `&&` unchanged.
  const apy = useUSDeStakingApy()?.apy;
  return (
    <Calculator
      symbol="USDe"
      priceUSD={1}
      balance={balance && usdeToNano(balance)}
      estimate={(amount) => <Estimate amount={amount} rate={apy && apy / 100} isDollar />}
      onTopUp={(amount) =>
        navigateLiquidUSDeStakingTransfer({ action: 'deposit', amount }, { ledger: isLedger, replace: true })
      }
    />
  );
}
