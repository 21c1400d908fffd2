import type { NuvelaCryptoCurrency } from '@/sync/card/cardRecords';

type Taken = Pick<NuvelaCryptoCurrency, 'ticker' | 'tokenContract'>;

/** An account of the card service takes one token only. Any token can call itself USDC, so a named mint decides. */
export function needsOtherToken(taken: Taken | undefined, mint: string | null, symbol: string): boolean {
  if (!taken?.ticker) return false;
  return taken.tokenContract ? mint !== taken.tokenContract : !mint || symbol !== taken.ticker;
}
