import { scalePrice } from '@/core/amounts';

/** As `fiatText` takes values. */
const FIAT_PLACES = 18;

interface Holding {
  /** In base units. */
  balance: bigint;
  decimals: number;
  /** Of one whole jetton, by currency code. */
  prices?: Record<string, number>;
}

/** What one whole jetton costs, and what all of them are worth. 0 where that isn't known. */
export function jettonFiat({ balance, decimals, prices = {} }: Holding, currency: string) {
  const price = scalePrice(Object.hasOwn(prices, currency) ? prices[currency]! : 0, FIAT_PLACES);
  return { price, worth: (balance * price) / 10n ** BigInt(decimals) };
}
