import { usePrice } from '@/sync/prices/prices';
import { worthText } from '@/ui/format/fiat';

/** What billionths of a coin are worth, or of what `priceUSD` is the price of. Undefined for none, and without a price. */
export function useWorthText(amount: bigint | undefined, priceUSD?: number): string | undefined {
  const [ton, currency] = usePrice();
  return worthText(amount ?? null, { ...ton, price: { ...ton.price, usd: priceUSD ?? ton.price.usd } }, currency);
}
