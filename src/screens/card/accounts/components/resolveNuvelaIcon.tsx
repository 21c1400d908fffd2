/*
 * Picks a currency's round picture, from those bundled with the app or from the record's own
 * image. The bundled ones are elements built once and shared by all callers.
 */
import type { ReactElement } from 'react';
import type { Picture } from '@/platform/picture';
import { WImage } from '@/ui/components/WImage';
import { coins } from '@/ui/logos/coins';

const size = { width: 24, height: 24, borderRadius: 12 };
const packed = (picture: Picture) => <WImage requireSource={picture} {...size} />;
const usdt = packed(coins.usdt);
const usdc = packed(coins.usdc);
const usdy = packed(coins.usdy);
const xaut = packed(coins.xaut);
const reza = packed(coins.reza);

/** The small picture of an account's currency. */
export function resolveNuvelaIcon({ image, ticker }: { image?: string | null; ticker?: string }): ReactElement {
  // Order matters: these two win over `image`, while USDY and XAUT0 are used only without one.
  if (ticker === 'USDT') return usdt;
  if (ticker === 'USDC') return usdc;
  if (image) return <WImage src={image} {...size} />;
  if (ticker === 'USDY') return usdy;
  return ticker === 'XAUT0' ? xaut : reza;
}
