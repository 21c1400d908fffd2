import { formatUnits, parseUnits } from '@/ton/coins';
import { humanizeNumberAdaptive } from '@/ui/format/humanizeNumber';

const isDecimal = (text: string) => /^\d+(\.\d+)?$/.test(text);

export const decimalsIn = (text: string): number => text.split('.')[1]?.length ?? 0;

/** An amount of the exchange in units of so many decimals, cut there. Undefined for a text that is no amount. */
export function unitsOf(text: string, decimals: number): bigint | undefined {
  if (!isDecimal(text)) return undefined;
  const [whole, fraction = ''] = text.split('.');
  return parseUnits(`${whole}.${fraction.slice(0, decimals)}`, decimals);
}

/** In few digits. Empty for a text that is no amount. */
export const amountText = (text: string): string => (isDecimal(text) ? humanizeNumberAdaptive(text) : '');

/** What is left of an amount after the network fee, and never below 0. One that is absent counts as 0. */
export function receivedText(amount: string | null, networkFee: string | null): string {
  const texts = [amount || '0', networkFee || '0'];
  const decimals = Math.max(...texts.map(decimalsIn));
  const [gross, fee] = texts.map((text) => unitsOf(text, decimals));
  if (gross === undefined || fee === undefined) return '';
  return amountText(formatUnits(gross > fee ? gross - fee : 0n, decimals));
}

/** Empty for 0, and for what is no number. */
export const rateText = (rate: number): string => (rate > 0 ? humanizeNumberAdaptive(rate, true) : '');

/** An order names its rate the other way round, and not in full: six digits of what that gives count. */
export const orderRateText = (rate: string | null): string =>
  rateText(Number((1 / Number(rate ?? '1')).toPrecision(6)));
