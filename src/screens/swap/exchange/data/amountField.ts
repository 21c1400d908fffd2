import { z } from 'zod';
import { formatUnits } from '@/ton/coins';
import { amountToInput, formatInputAmount } from '@/ui/format/inputAmount';
import type { ChangellyLimitError } from './client';
import { decimalsIn, unitsOf } from './decimals';

const DECIMALS = 6;

/** In millionths, as every maximum of the field. It holds until an estimate names one. */
export const FIRST_MAXIMUM = 1_000_000n * 10n ** BigInt(DECIMALS);

/** Undefined where the estimate names none that could be typed. */
export const maximumOf = (maxFrom: string): bigint | undefined => unitsOf(maxFrom, DECIMALS) || undefined;

const digitsOf = (text: string) => text.replaceAll(' ', '').replace(',', '.').replace(/\.$/, '');

/** What the field shows after a change of its text. */
export function editAmount(typed: string, previous: string, maximum: bigint): string {
  const text = formatInputAmount(typed, DECIMALS, {}, previous).replace(/^[0 ]+(?=[1-9])/, '');
  const isAbove = (unitsOf(digitsOf(text), DECIMALS) ?? 0n) > maximum;
  return formatInputAmount(isAbove ? amountToInput(maximum, DECIMALS) : text, DECIMALS);
}

/** The field's own digits, as a request carries them. Null while there is nothing to ask for. */
export const requestedAmount = (text: string): string | null => (text === '' || text === '0' ? null : digitsOf(text));

const limitSchema = z.record(z.string(), z.object({ from: z.string() }).optional().catch(undefined));

/** The limit, moved inward by its last digit: the exchange may refuse the limit itself. Null when it can't be read. */
export function nudgedLimit({ limits, limitType }: Pick<ChangellyLimitError, 'limits' | 'limitType'>): string | null {
  const text = limitSchema.safeParse(limits).data?.[limitType]?.from ?? '';
  const decimals = decimalsIn(text) || 2;
  const limit = unitsOf(text, decimals);
  if (limit === undefined) return null;
  const nudged = limitType === 'min' ? limit + 1n : limit - 1n;
  return nudged < 0n ? null : formatUnits(nudged, decimals);
}

const FONT_SIZE = 17;

/** The size at which an amount fits a field of this width. */
export function fittedFontSize(text: string, width: number): number {
  const need = text.length * 0.6 * FONT_SIZE;
  return width < 80 || need <= width ? FONT_SIZE : Math.floor(Math.max((FONT_SIZE * width) / need, 8));
}
