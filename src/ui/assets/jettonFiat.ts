import { fiatValue } from '../format/fiat';

interface Holding {
  /** In base units. */
  balance: bigint | undefined;
  decimals: number;
  /** Of one whole jetton, by currency code. */
  prices?: Record<string, number>;
}

/** What one whole jetton costs, and what all of them are worth, as `fiatValueText` takes it. Null where that isn't known. */
export function jettonFiat({ balance, decimals, prices = {} }: Holding, currency: string, isScam: boolean) {
  // Whoever imitates money also makes a market for it, and its price says nothing. A price of 0 is none.
  const rates = isScam || prices[currency] === 0 ? {} : prices;
  const worthOf = (amount: bigint, places: number) => fiatValue(amount, { usd: 1, rates }, currency, places);
  return { price: worthOf(1n, 0), worth: balance === undefined ? null : worthOf(balance, decimals) };
}
