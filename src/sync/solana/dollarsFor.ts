import { isUsdcMint, usdyMintAddress, XAUT0MintAddress } from '../jettons/solanaTokens';
import type { PriceTuple } from '../prices/prices';

/** The price of one whole token; 0 for a token whose price the app doesn't know. */
export function dollarsFor(mint: string, [, , , usdy, xaut0]: PriceTuple): number {
  if (mint === usdyMintAddress) return usdy.price.usd;
  if (mint === XAUT0MintAddress) return xaut0.price.usd;
  return isUsdcMint(mint) ? 1 : 0;
}

/** An amount in base units with nine decimals, as `PriceComponent` takes it. */
export const withNineDecimals = (amount: bigint | string, decimals: number): bigint =>
  (BigInt(amount) * 10n ** 9n) / 10n ** BigInt(decimals);
