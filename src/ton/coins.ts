const DECIMALS = 9;
const UNIT = 10n ** 9n;

/**
 * Reads decimal text as nanotons: up to nine digits after the point, either side of it may be empty, and each leading
 * minus turns the sign. Throws on anything else.
 */
export function toNano(text: string): bigint {
  const parts = /^(-*)(\d*)(?:\.(\d*))?$/.exec(text);
  const [, signs = '', whole = '', fraction = ''] = parts ?? [];
  if (!parts || (text.endsWith('.') && whole === '') || fraction.length > DECIMALS) throw new Error('Invalid number');
  const value = BigInt(whole) * UNIT + BigInt(fraction.padEnd(DECIMALS, '0'));
  return signs.length % 2 === 0 ? value : -value;
}

/** Writes nanotons as decimal text without closing zeros. */
export function fromNano(value: bigint): string {
  const digits = (value < 0n ? -value : value).toString().padStart(DECIMALS + 1, '0');
  const fraction = digits.slice(-DECIMALS).replace(/0+$/, '');
  return `${value < 0n ? '-' : ''}${digits.slice(0, -DECIMALS)}${fraction && `.${fraction}`}`;
}

/**
 * Converts a number of TON, for values that come from exchange rates only: money never passes through a number.
 * Up to a million it is rounded to whole nanotons; above that it must be whole, since a number holds no more digits.
 */
export function nanoFromNumber(value: number): bigint {
  if (Math.abs(value) <= 1_000_000) return toNano(value.toFixed(DECIMALS));
  if (!Number.isInteger(value)) throw new Error('Not enough precision for this amount');
  return BigInt(value) * UNIT;
}
