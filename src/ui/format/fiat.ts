import { isPrice, scalePrice } from '@/core/money/amounts';
import type { AssetPrice } from '@/sync/prices/prices';
import { currencySymbol, formatCurrency } from './currency';
import { displaySeparator } from './digits';

const valuePlaces = 18;
const cent = 10n ** BigInt(valuePlaces - 2);

/**
 * What an amount is worth, without its sign, in units of 10^-18 of a currency. Null while the price or the currency's
 * rate isn't known, and for a price that can't be one. `usd` is the price of one whole unit.
 */
export function fiatValue(
  amount: bigint,
  { usd, rates }: AssetPrice['price'],
  currency: string,
  decimals = 9,
): bigint | null {
  const rate = Object.hasOwn(rates, currency) ? rates[currency]! : Number.NaN;
  // Test coins have a price, and buy nothing.
  if (rate === 0 && isPrice(usd)) return 0n;
  const price = usd * rate;
  if (![usd, rate, price].every(isPrice)) return null;
  const value = ((amount < 0n ? -amount : amount) * scalePrice(price, valuePlaces)) / 10n ** BigInt(decimals);
  // However little it is, it isn't nothing.
  return value === 0n && amount !== 0n ? 1n : value;
}

/** A value of `fiatValue` as a decimal text with a "." separator, rounded to `digits` places. */
export function fiatText(value: bigint, digits = 2): string {
  const step = 10n ** BigInt(valuePlaces - digits);
  const text = ((value + step / 2n) / step).toString().padStart(digits + 1, '0');
  return digits > 0 ? `${text.slice(0, -digits)}.${text.slice(-digits)}` : text;
}

/** A value of `fiatValue` with its currency. One above 0 never reads "0.00". */
export const fiatValueText = (value: bigint, currency: string, digits = 2): string =>
  value > 0n && value < cent
    ? `<0${displaySeparator()}01${currencySymbol(currency)}`
    : formatCurrency(fiatText(value, digits), currency);

/** An amount's fiat value with its currency, as every screen shows it. Empty while the price or the rate isn't known. */
export function fiatAmountText(
  amount: bigint,
  price: AssetPrice['price'],
  currency: string,
  { hideCentsIfNull = false } = {},
): string {
  const value = fiatValue(amount, price, currency);
  if (value === null) return '';
  return (amount < 0n ? '-' : '') + fiatValueText(value, currency, amount === 0n && hideCentsIfNull ? 0 : 2);
}

/** What nanotons are worth. Undefined for none, and without a price. */
export const worthText = (amount: bigint | null, { price }: AssetPrice, currency: string): string | undefined =>
  (amount && fiatAmountText(amount, price, currency)) || undefined;
