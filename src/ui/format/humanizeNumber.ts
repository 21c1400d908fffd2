import { addSpaceSeparators } from './digits';

/** A number in few digits, for estimates and fees of exchanges. A rate gets two digits more. */
export function humanizeNumberAdaptive(value: number | string, isRate = false): string {
  const number = Number(value);
  if (!Number.isFinite(number)) return '';
  const size = Math.abs(number);
  // Below 1, four digits from the first that isn't 0.
  const digits = size >= 1 ? (isRate ? 4 : 2) : size > 0 ? Math.min(100, 3 - Math.floor(Math.log10(size))) : 0;
  // From here on, `toFixed` writes an exponent.
  if (size >= 1e21) return addSpaceSeparators(`${number < 0 ? '-' : ''}${wholeDigits(size)}`);
  const text = number.toFixed(digits);
  return addSpaceSeparators(digits > 0 ? text.replace(/\.?0+$/, '') : text);
}

function wholeDigits(size: number): string {
  const [mantissa = '', exponent] = size.toExponential().split('e');
  return mantissa.replace('.', '').padEnd(Number(exponent) + 1, '0');
}

export const humanizeNumber = (value: number): string => humanizeNumberAdaptive(value);
