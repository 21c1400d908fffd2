/**
 * Reads decimal text as an amount in minor units, of which 10^`decimals` make a whole one. Either side of the point may be
 * empty, and each leading minus turns the sign. Without decimals a fraction is cut off. Throws on anything else.
 */
export function parseUnits(text: string, decimals: number): bigint {
  const unsigned = text.replace(/^-+/, '');
  const [whole = '', fraction = '', ...more] = unsigned.split('.');
  if (unsigned === '.' || more.length > 0 || (decimals > 0 && fraction.length > decimals)) {
    throw new Error('Invalid number');
  }
  const digits = decimals > 0 ? whole + fraction.padEnd(decimals, '0') : whole;
  // BigInt alone would also take "0x10", signs and blanks.
  if (!/^\d*$/.test(digits)) throw new SyntaxError(`"${text}" isn't a number`);
  return (text.length - unsigned.length) % 2 === 0 ? BigInt(digits) : -BigInt(digits);
}

/** The exact decimal text of an amount in minor units: "." before the fraction, no grouping, no closing zeros. */
export function formatUnits(value: bigint, decimals: number): string {
  const digits = (value < 0n ? -value : value).toString().padStart(decimals + 1, '0');
  const point = digits.length - decimals;
  const fraction = digits.slice(point).replace(/0+$/, '');
  return `${value < 0n ? '-' : ''}${digits.slice(0, point)}${fraction && `.${fraction}`}`;
}

/** Reads decimal text in TON as nanotons. */
export const toNano = (text: string): bigint => parseUnits(text, 9);

/** Writes nanotons as decimal text in TON. */
export const fromNano = (value: bigint): string => formatUnits(value, 9);
