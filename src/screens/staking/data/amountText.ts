import { fromBnWithDecimals } from '@/core/money/amounts';

const THOUSANDTH = 1_000_000n;

/** Billionths rounded to three decimals, as a plain number: "1.5", or "1.500" if it keeps its zeros. */
export function roundedText(amount: bigint, keepsZeros = false): string {
  const text = fromBnWithDecimals((amount + THOUSANDTH / 2n) / THOUSANDTH, 3);
  const [whole, fraction = ''] = text.split('.');
  return keepsZeros ? `${whole}.${fraction.padEnd(3, '0')}` : text;
}
