import { valueText } from '@/ui/format/valueText';

const THOUSANDTH = 1_000_000n;

/** Billionths rounded to three decimals: "1.5", or "1.500" if it keeps its zeros. */
export const roundedText = (amount: bigint, keepsZeros = false): string =>
  valueText({ value: (amount + THOUSANDTH / 2n) / THOUSANDTH, decimals: 3, forcePrecision: keepsZeros }).join('');
