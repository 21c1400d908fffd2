import { formatUnits, parseUnits } from '@/ton/coins';
import { warn } from '../log';

export const abs = (amount: bigint | string): bigint => (BigInt(amount) < 0n ? -BigInt(amount) : BigInt(amount));

/** The exact decimal text of an amount in minor units. */
export const fromBnWithDecimals = (value: bigint | number | string, decimals = 9): string =>
  formatUnits(BigInt(value), decimals);

/** Minor units of a decimal text with a "." separator, or of a number of whole units. Throws when it is no such amount. */
export const toBnWithDecimals = (value: bigint | number | string, decimals: number): bigint =>
  typeof value === 'string' ? parseUnits(value, decimals) : BigInt(value) * 10n ** BigInt(decimals);

/** Minor units of a text that somebody typed, with either separator and any blanks. Throws when it is no amount. */
export function parseAmountToBn(text: string, decimals = 9): bigint {
  return toBnWithDecimals(text.replace(',', '.').replace(/\s/g, ''), decimals);
}

/** As `parseAmountToBn`, but null for a text that is no amount of it. */
export function parseAmount(text: string, decimals: number): bigint | null {
  // The parser cuts a fraction off where there are no decimals.
  if (text === '' || (decimals === 0 && /[.,].*[1-9]/.test(text))) return null;
  try {
    const amount = parseAmountToBn(text, decimals);
    return amount < 0n ? null : amount;
  } catch {
    return null;
  }
}

/** As `parseAmountToBn`, but 0 for what is no amount. */
export function parseAmountToValidBN(text: string): bigint {
  try {
    return parseAmountToBn(text);
  } catch {
    return 0n;
  }
}

/** The number that a typed text begins with, to nine decimals, else 0. For estimates: what is sent never passes through it. */
export function parseAmountToNumber(text: string): number {
  const value = Number.parseFloat(text.replace(',', '.').replace(/\s/g, ''));
  return Number.isFinite(value) ? Number(value.toFixed(9)) : 0;
}

/** Billionths of a computed number. 0 up to a millionth, and for what has no plain digits. */
export const toFixedBN = (value: number): bigint => (value > 0.000001 ? parseAmountToValidBN(value.toFixed(9)) : 0n);

/** A part that hasn't been read is undefined, never 0, and so is the sum until all its parts are there. */
export const sumOf = (parts: readonly (bigint | undefined)[]): bigint | undefined =>
  parts.reduce((sum, part) => (sum === undefined || part === undefined ? undefined : sum + part), 0n);

/** Nothing costs 10^21 of any currency: a number that large, or one below 0, is a fault or a trap. */
export const isPrice = (value: number): boolean => value > 0 && value < 1e21;

/** A price or rate in units of 10^-`decimals`, rounded. 0 for a number that can't be one. */
export function scalePrice(price: number, decimals: number): bigint {
  if (!isPrice(price)) return 0n;
  const [mantissa = '', exponent] = price.toExponential().split('e');
  const [whole = '', fraction = ''] = mantissa.split('.');
  const digits = BigInt(whole + fraction);
  const zeros = decimals + Number(exponent) - fraction.length;
  if (zeros >= 0) return digits * 10n ** BigInt(zeros);
  const unit = 10n ** BigInt(-zeros);
  return (digits + unit / 2n) / unit;
}

/**
 * What an amount of a token is worth at a price for one whole token, in as many decimals as the token has. Undefined when
 * that is too little to tell, or can't be computed.
 */
export function calculateSwapAmount(amount: bigint, price: number | undefined, decimals: number): bigint | undefined {
  if (!price) return undefined;
  if (!Number.isInteger(decimals) || decimals < 0 || decimals > 255 || !isPrice(price)) {
    warn('Failed to calculate swap amount');
    return undefined;
  }
  const scaledPrice = scalePrice(price, decimals);
  return scaledPrice === 0n ? undefined : (amount * scaledPrice) / 10n ** BigInt(decimals);
}
