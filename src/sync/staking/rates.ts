import { scalePrice } from '@/core/money/amounts';

export const USDE_DECIMALS = 6;

/** The liquid pool gives its rates in billionths, the USDe service as a plain number. */
export type Rate = bigint | number;
type Rounding = 'round' | 'cut';

const BILLION = 10n ** 9n;
const ONE = BILLION * BILLION;

const scaled = (rate: Rate) => (typeof rate === 'bigint' ? rate * BILLION : scalePrice(rate, 18));
const divide = (value: bigint, by: bigint, rounding: Rounding) => (value + (rounding === 'round' ? by / 2n : 0n)) / by;

/** What shares are worth, in as many decimals as they have themselves. */
export const timesRate = (amount: bigint, rate: Rate, rounding: Rounding = 'round'): bigint =>
  divide(amount * scaled(rate), ONE, rounding);

/** The way back. Undefined at a rate of 0. */
export function overRate(amount: bigint, rate: Rate, rounding: Rounding = 'round'): bigint | undefined {
  const by = scaled(rate);
  return by > 0n ? divide(amount * ONE, by, rounding) : undefined;
}

/** Undefined until the shares are read, and the rate too if there are any. */
export function worthOfShares(shares: bigint | undefined, rate: Rate | undefined): bigint | undefined {
  if (!shares) return shares;
  return rate === undefined ? undefined : timesRate(shares, rate);
}

/** An amount of USDe or tsUSDe in the billionths that prices are drawn from. */
export const usdeToNano = (amount: bigint): bigint => amount * 1000n;
