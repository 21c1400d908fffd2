/*
 * Draws a coin's round picture, bundled if a type is given, else from a link.
 */
import { Currency } from '@/core/money/assets';
import type { Picture } from '@/platform/picture';
import { WImage } from '../components/WImage';
import { coins } from '../logos/coins';

const pictures = new Map<Currency, Picture>([
  [Currency.UsdTon, coins.usdt],
  [Currency.Ton, coins.reza],
  [Currency.UsdcSol, coins.usdc],
  [Currency.Sol, coins.sol],
  [Currency.Btc, coins.btc],
]);

interface CoinIconProps {
  /** Wins over `url`. */
  type?: Currency;
  url?: string | null;
}

export function CoinIcon({ type, url }: CoinIconProps) {
  const picture = type && pictures.get(type);
  // With a type that has no picture nothing is drawn, even if there is a `url`. Without a type, a
  // missing `url` draws nothing.
  if (type ? !picture : !url) return null;
  return <WImage requireSource={picture} src={type ? undefined : url} width={46} height={46} borderRadius={23} />;
}
