import { displaySeparator, groupDigits } from './digits';

export interface ValueTextParams {
  /** In minor units. */
  value: bigint | string;
  decimals?: number | null;
  /** The most fraction digits shown; absent shows every digit. */
  precision?: number;
  /** Fills the fraction with zeros to `precision` digits, if there are so many. */
  forcePrecision?: boolean;
}

/** A cut amount whose first digit stands further out only reads "less than". */
const MOST_PLACES = 9;

/**
 * An amount as its whole part and its fraction part, the separator being in the second. Digits are cut, never rounded: a
 * balance must not look larger than it is. Too small an amount for `precision` keeps its first digit instead of reading 0.
 */
export function valueText({ value, decimals, precision, forcePrecision }: ValueTextParams): [string, string] {
  const places = decimals ?? 9;
  const amount = BigInt(value);
  const digits = (amount < 0n ? -amount : amount).toString().padStart(places + 1, '0');
  const whole = digits.slice(0, digits.length - places);
  const exact = digits.slice(digits.length - places);
  const sign = amount < 0n ? '-' : '';

  let fraction = exact.slice(0, precision).replace(/0+$/, '');
  if (fraction === '' && whole === '0') {
    const first = exact.search(/[1-9]/);
    if (first >= MOST_PLACES) return [`${sign}<0`, `${displaySeparator()}${'1'.padStart(MOST_PLACES, '0')}`];
    fraction = exact.slice(0, first + 1);
  }
  if (forcePrecision) fraction = fraction.padEnd(Math.min(precision ?? places, places), '0');
  return [sign + groupDigits(whole), fraction && displaySeparator() + fraction];
}
