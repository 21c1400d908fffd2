import { Text } from 'react-native';
import { t } from '@/i18n/t';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Worth } from '../../components/Worth';
import { estimateRewards, estimateTopUp, type Reward, rewardRate } from '../data/estimate';
import { Fact, FactsCard } from './FactsCard';

interface RewardRowProps {
  title: string;
  /** Undefined while nobody can say. */
  reward: Reward | undefined;
  isDollar?: boolean;
  color?: string;
}

function RewardRow({ title, reward, isDollar, color }: RewardRowProps) {
  const theme = useTheme();
  if (!reward) {
    const dots = <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>...</Text>;
    return <Fact title={title} value="..." color={color} below={dots} />;
  }
  const value = (
    <Text>
      {'≈ '}
      <ValueComponent {...reward} suffix={` ${isDollar ? 'USDe' : NATIVE_DISPLAY_SYMBOL}`} />
    </Text>
  );
  const worth = <Worth amount={reward.value} priceUSD={isDollar ? 1 : undefined} />;
  return <Fact title={title} value={value} color={color} below={worth} />;
}

interface EstimateProps {
  /** In billionths. */
  amount: bigint;
  /** The part of it that a year adds. */
  rate: number | undefined;
  /** Of USDe, not of REZA. */
  isDollar?: boolean;
}

/** What an amount earns in a year, a month and a day. */
export function Estimate({ amount, rate, isDollar }: EstimateProps) {
  const rewards = rate === undefined ? undefined : estimateRewards(amount, rate);
  return (
    <FactsCard note={t('products.staking.calc.note')}>
      <RewardRow title={t('products.staking.calc.yearly')} reward={rewards?.yearly} isDollar={isDollar} />
      <RewardRow title={t('products.staking.calc.monthly')} reward={rewards?.monthly} isDollar={isDollar} />
      <RewardRow title={t('products.staking.calc.daily')} reward={rewards?.daily} isDollar={isDollar} />
    </FactsCard>
  );
}

interface StakingCalcProps {
  /** Nanotons. */
  amount: bigint;
  /** Before the fee, in percent a year. */
  apy: number | undefined;
  /** The pool's, in hundredths of a percent. */
  fee: bigint | number;
  /** One who tops up: then a year without the amount is set against a year with it. */
  member?: { balance: bigint } | null;
}

/** What REZA earn in a pool. */
export function StakingCalcComponent({ amount, apy, fee, member }: StakingCalcProps) {
  const theme = useTheme();
  const rate = rewardRate(apy, fee);
  if (!member) return <Estimate amount={amount} rate={rate} />;
  const rewards = rate === undefined ? undefined : estimateTopUp(member.balance, amount, rate);
  return (
    <FactsCard>
      <RewardRow title={t('products.staking.calc.yearlyCurrent')} reward={rewards?.current} />
      <RewardRow title={t('products.staking.calc.yearlyTopUp')} reward={rewards?.after} color={theme.accentGreen} />
    </FactsCard>
  );
}
