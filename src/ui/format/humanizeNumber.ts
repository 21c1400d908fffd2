import { addSpaceSeparators } from './digits';

/** A number in few digits, for estimates and fees of exchanges. A rate gets two digits more. */
export function humanizeNumberAdaptive(value: number | string, isRate = false): string {
  const number = Number(value);
  if (!Number.isFinite(number)) return '';
  const size = Math.abs(number);
  // Below 1, four digits from the first that isn't 0.
  const digits = size >= 1 ? (isRate ? 4 : 2) : size > 0 ? Math.min(100, 3 - Math.floor(Math.log10(size))) : 0;
  const text = number.toFixed(digits);
  return addSpaceSeparators(digits > 0 ? text.replace(/\.?0+$/, '') : text);
}

export const humanizeNumber = (value: number): string => humanizeNumberAdaptive(value);
