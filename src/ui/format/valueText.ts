import { displaySeparator, groupDigits } from './digits';

export interface ValueTextParams {
  /** In minor units. */
  value: bigint | string;
  decimals?: number | null;
  /** The most fraction digits shown; absent shows every digit. */
  precision?: number;
  /** Fills the fraction with zeros to `precision` digits. */
  forcePrecision?: boolean;
}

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

  let fraction = exact.slice(0, precision).replace(/0+$/, '');
  if (fraction === '' && whole === '0') fraction = /^0*[1-9]/.exec(exact)?.[0] ?? '';
  if (forcePrecision) fraction = fraction.padEnd(precision ?? places, '0');
  return [(amount < 0n ? '-' : '') + groupDigits(whole), fraction && displaySeparator() + fraction];
}
