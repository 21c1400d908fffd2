import { scalePrice, toBnWithDecimals } from '@/core/money/amounts';
import type { NuvelaAccount } from '../../card/data/useNuvelaAccounts';

/** Dollars for one unit of the currencies that are no dollars, by ticker; 0 while that isn't known. */
export type UnitPrices = ReadonlyMap<string, number>;

const PLACES = 18;
/** Accounts are counted in whole thousandths of a REZA. */
const THOUSANDTH = 1_000_000n;

/** What accounts of the card service hold, in nanotons. One that can't be read counts as empty. */
export function reduceNuvelaBalances(
  accounts: readonly (NuvelaAccount | null | undefined)[],
  tonUsdPrice: number,
  prices: UnitPrices = new Map(),
): bigint {
  const ton = scalePrice(tonUsdPrice, PLACES) || 10n ** BigInt(PLACES);
  return accounts.reduce((sum, account) => {
    if (!account?.cryptoCurrency || !account.balance) return sum;
    const { ticker, decimals } = account.cryptoCurrency;
    try {
      if (ticker === 'TON') return sum + BigInt(account.balance);
      const scale = 10n ** BigInt(decimals);
      const price = scalePrice(prices.get(ticker) ?? 1, PLACES);
      return sum + ((toBnWithDecimals(account.balance, decimals) * price * 1000n) / (scale * scale * ton)) * THOUSANDTH;
    } catch {
      return sum;
    }
  }, 0n);
}
