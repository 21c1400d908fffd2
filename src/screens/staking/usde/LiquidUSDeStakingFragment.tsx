/*
 * Shows one account's stake in the USDe vault and leads on to topping up, unstaking and the
 * calculator. The amounts, the rate and the token wallets come from hooks that are given the
 * owner, and a shared frame lays them out. Without an account the banner and the member's cards
 * are left out. The Ledger flag goes along with each of the three ways on.
 */
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { fromBnWithDecimals } from '@/core/money/amounts';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useEthena, useUSDeStakingApy } from '@/sync/prices/usde';
import { USDE_DECIMALS } from '@/sync/staking/rates';
import { useRefreshLiquidUSDeStaking, useUSDeAssetsShares } from '@/sync/staking/usdeStake';
import { parseAddress } from '@/ton/address';
import { PoolFrame } from '../components/PoolFrame';
import { ApyPill, PricePill } from '../components/pills';
import { EthenaPointsBanner } from './components/EthenaPointsBanner';
import { LiquidUSDeStakingMember } from './components/LiquidUSDeStakingMember';
import { useUSDeHolding } from './data/useUSDeHolding';

/** An account's staked USDe, and those that wait for the end of their lock. */
export const LiquidUSDeStakingFragment = fragment(LiquidUSDeStakingScreen);

function LiquidUSDeStakingScreen() {
  const navigation = useTypedNavigation();
  const account = useScreenAccount();
  const owner = account?.address;
  const ledger = account?.isLedger ?? false;
  const { minter, tsMinter, vault } = useEthena();
  // Both are in billionths. Shares that are unread or 0n leave the frame without a way to
  // withdraw.
  const { shares, worth } = useUSDeHolding(owner);
  const apy = useUSDeStakingApy()?.apy;
  const { usdeHint, tsUsdeHint } = useUSDeAssetsShares(owner) ?? {};
  const { refetch } = useRefreshLiquidUSDeStaking(owner);

  // The owner's wallets of both tokens. A hint without a usable address becomes an empty array,
  // which flatMap drops, so the list holds two addresses at most.
  const wallets = [usdeHint, tsUsdeHint].flatMap((hint) => parseAddress(hint?.walletAddress.address ?? '') ?? []);
  const topUp = () => {
    // The form is given text in whole tokens, here the full balance: 2500000 units of a token with
    // 6 decimals become 2.5. Without a hint it starts from zero.
    const amount = fromBnWithDecimals(usdeHint?.balance ?? 0, usdeHint?.jetton.decimals ?? USDE_DECIMALS);
    navigation.navigateLiquidUSDeStakingTransfer({ amount, action: 'deposit' }, { ledger });
  };

  return (
    <PoolFrame
      pool={tsMinter}
      amount={worth}
      symbol="USDe"
      pills={
        <>
          <PricePill amount={worth} priceUSD={1} />
          <ApyPill apy={apy} />
        </>
      }
      addressEnd={5}
      onTopUp={topUp}
      onWithdraw={shares ? () => navigation.navigateLiquidUSDeStakingUnstake(ledger) : undefined}
      onCalculate={() => navigation.navigateLiquidUSDeStakingCalculator(ledger)}
      refresh={refetch}
      lead={account ? <EthenaPointsBanner owner={account.addressString} /> : null}
      otherTargets={[minter, vault, ...wallets]}
    >
      {owner ? <LiquidUSDeStakingMember address={owner} isLedger={ledger} /> : null}
    </PoolFrame>
  );
}
