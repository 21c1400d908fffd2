/*
 * Shows the staking parts with amounts, deadlines and a profit curve made up on the spot. Module
 * constants hold the shared props, which are spread into many samples and overridden one by one,
 * while the deadlines are counted from a moment fixed at mount. Missing amounts and rates are
 * passed as undefined to show how each part looks before its data is there.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Holding } from '@/screens/staking/components/Holding';
import { PoolRow } from '@/screens/staking/components/PoolRow';
import { ApyPill, PricePill } from '@/screens/staking/components/pills';
import { ShareCard } from '@/screens/staking/components/ShareCard';
import { StakingCycle } from '@/screens/staking/components/StakingCycle';
import { StatusCard } from '@/screens/staking/components/StatusRow';
import { LiquidPendingWithdraw, LiquidReadyWithdraw } from '@/screens/staking/components/withdrawalRows';
import { ProfitChart } from '@/screens/staking/nominator/components/ProfitChart';
import { RestrictedPoolBanner } from '@/screens/staking/nominator/components/RestrictedPoolBanner';
import { StakingPendingComponent } from '@/screens/staking/nominator/components/StakingPendingComponent';
import { extractLabels } from '@/screens/staking/nominator/data/chart';
import { PoolsBlock } from '@/screens/staking/overview/components/PoolsBlock';
import { StakingProductBanner } from '@/screens/staking/overview/components/StakingProductBanner';
import { TextAction } from '@/screens/staking/overview/components/TextAction';
import { knownNominatorPools } from '@/sync/parties/knownPools';
import { Address } from '@/ton/address';
import { SelectionMark } from '@/ui/components/SelectionMark';
import { coins } from '@/ui/logos/coins';
import { Sample } from './Sample';

/**
 * In milliseconds, as the chart dates are; the stakeUntil values below are in seconds.
 */
const DAY = 86_400_000;
/**
 * Takes the first two keys in the order of the collection. The defaults cover a shorter one, but
 * pool also goes through Address.parse below, so it has to be a valid address.
 */
const [pool = '', other = ''] = knownNominatorPools(false).keys();
/**
 * Read with nine decimals these are 12.3456789, 99,999,999.999999999 and 1.25. The huge one tests
 * whether a long number still fits its row.
 */
const [amount, huge, rate] = [12_345_678_900n, 99_999_999_999_999_999n, 1_250_000_000n];
const member = { pool, balance: amount, pendingDeposit: amount, pendingWithdraw: rate, withdraw: huge };
/**
 * Seven points at noon UTC, exactly one DAY apart, to go with the week labels: the last lies 6 ×
 * 86,400,000 ms after the first.
 */
const points = [2, 3, 2.5, 5, 4, 6, 5.5].map((value, day) => ({ value, date: Date.UTC(2026, 4, 4, 12) + day * DAY }));
/**
 * Spread first in each PoolRow, so a pool written after it wins, as with other and unknown.
 */
const row = { pool, line: 'APY ≈ 2.19%', onPress: () => {} };
const share = { picture: coins.darod, symbol: 'daROD', name: 'Veskar Liquid Token', description: 'What shares are.' };

export function Staking() {
  // Whole seconds, taken once by the lazy initialiser, so a new render doesn't move the deadlines.
  // From it, now + 5000 lies 1 h 23 min 20 s ahead, while now itself has already been reached and
  // shows the finished state.
  const [now] = useState(() => Math.floor(Date.now() / 1000));
  return (
    <>
      <Sample name="PoolRow">
        <PoolRow {...row} end={<Holding amount={amount} precision={3} />} />
        <PoolRow {...row} end={<Holding amount={huge} precision={3} />} />
        <PoolRow {...row} pool="unknown" end={<Holding amount={undefined} precision={3} />} />
        <PoolRow {...row} pool={other} end={<SelectionMark selected />} isChosen />
      </Sample>
      <Sample name="PoolsBlock">
        <View style={styles.wide}>
          <PoolsBlock title="Club" isBeta description="For members" action={<TextAction title="Join" {...row} />}>
            <PoolRow {...row} isInset stakeUntil={now + 5000} end={<Holding amount={amount} precision={3} />} />
            <PoolRow {...row} pool={other} isInset stakeUntil={now} />
          </PoolsBlock>
        </View>
      </Sample>
      <Sample name="Pills" row>
        <PricePill amount={amount} />
        <PricePill amount={rate} showSign />
        <ApyPill apy={4.5} />
        <ApyPill apy={undefined} />
      </Sample>
      <Sample name="StakingCycle">
        <StakingCycle stakeUntil={now + 50_000} locked />
        <StakingCycle stakeUntil={now} locked withdraw />
        <StakingCycle stakeUntil={now} locked={false} />
      </Sample>
      <Sample name="What waits">
        <StakingPendingComponent member={member} owner={Address.parse(pool)} />
        <StakingPendingComponent member={member} isOnHome />
        <StatusCard>
          <LiquidPendingWithdraw amount={rate} pendingUntil={now + 90} isDollar />
          <LiquidReadyWithdraw amount={rate} onPress={() => {}} />
        </StatusCard>
      </Sample>
      <Sample name="ShareCard">
        <ShareCard {...share} amount={amount} rate={{ value: rate, symbol: 'REZA', precision: 9 }} />
        <ShareCard {...share} amount={undefined} rate={{ value: undefined, symbol: 'REZA', precision: 9 }} />
      </Sample>
      <Sample name="Invitations">
        <StakingProductBanner />
        <StakingProductBanner type="usde" />
        <RestrictedPoolBanner type="team" />
      </Sample>
      <Sample name="ProfitChart">
        <ProfitChart points={points} labels={extractLabels(points, 'week')} isLoading={false} />
        <ProfitChart points={points} labels={[]} isLoading />
      </Sample>
    </>
  );
}

/**
 * Lets the block reach 16 beyond the other samples on both sides.
 */
const styles = StyleSheet.create({ wide: { marginHorizontal: -16 } });
