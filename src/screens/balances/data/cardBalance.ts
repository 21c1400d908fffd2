import { scalePrice, sumOf, toBnWithDecimals } from '@/core/money/amounts';
import type { GeneralNuvelaAccount } from '../../card/data/records';

/** Dollars for one unit of the currencies that are no dollars, by ticker; 0 while that isn't known. */
export type UnitPrices = ReadonlyMap<string, number>;

const PLACES = 18;
/** Accounts are counted in whole thousandths of a REZA. */
const THOUSANDTH = 1_000_000n;

/** What accounts of the card service hold, in nanotons. Undefined while a balance or a price isn't known. */
export function reduceNuvelaBalances(
  accounts: readonly (GeneralNuvelaAccount | null | undefined)[],
  tonUsdPrice: number,
  prices: UnitPrices = new Map(),
): bigint | undefined {
  const ton = scalePrice(tonUsdPrice, PLACES);
  if (ton === 0n) return undefined;
  const worthOf = (account: GeneralNuvelaAccount | null | undefined) => {
    if (!account?.cryptoCurrency || !account.balance || account.balance === '0') return 0n;
    const { ticker, decimals } = account.cryptoCurrency;
    try {
      if (ticker === 'TON') return BigInt(account.balance);
      const scale = 10n ** BigInt(decimals);
      const price = scalePrice(prices.get(ticker) ?? 1, PLACES);
      if (price === 0n) return undefined;
      return ((toBnWithDecimals(account.balance, decimals) * price * 1000n) / (scale * scale * ton)) * THOUSANDTH;
    } catch {
      return undefined;
    }
  };
  return sumOf(accounts.map(worthOf));
}
