import { fromNano } from '@/ton/coins';

const DAYS = 366;

/** An estimate in billionths, rounded to three decimals, with the number of decimals that it is shown with. */
export interface Reward {
  value: bigint;
  precision: number;
}

const rounded = (value: number) => (Number.isFinite(value * 1000) ? BigInt(Math.round(value * 1000)) * 1_000_000n : 0n);
const precisionFor = (value: number) => (value < 0.01 ? 8 : 2);

/** The part of a stake that a year adds: the network's yield less the whole percents of the pool's fee. */
export function rewardRate(apy: number | undefined, poolFee: bigint | number): number | undefined {
  if (!apy) return undefined;
  const percent = Math.floor(Number(poolFee) / 100);
  return Number(((apy - (apy * percent) / 100) / 100).toFixed(4));
}

/** `amount` in billionths. A month is thirty days that each earn on the ones before. */
export function estimateRewards(amount: bigint, rate: number): Record<'yearly' | 'monthly' | 'daily', Reward> {
  const stake = Number(fromNano(amount));
  const monthly = stake * (1 + rate / DAYS) ** 30 - stake;
  const daily = stake * (1 + rate / DAYS) - stake;
  return {
    yearly: { value: rounded(stake * rate), precision: precisionFor(monthly) },
    monthly: { value: rounded(monthly), precision: precisionFor(monthly) },
    daily: { value: rounded(daily), precision: precisionFor(daily) },
  };
}

/** A year's rewards without a top-up and with it. With no stake at all there is nothing to say of the second. */
export function estimateTopUp(balance: bigint, amount: bigint, rate: number): { current: Reward; after?: Reward } {
  const current = Number(fromNano(balance)) * rate;
  const after = current + Number(fromNano(amount)) * rate;
  const reward = (value: number) => ({ value: rounded(value), precision: 2 });
  return { current: reward(current), after: after === 0 ? undefined : reward(after) };
}
