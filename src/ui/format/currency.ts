import { decimalSeparator } from '@/platform/locale';
import { addSpaceSeparators } from './digits';

/** Follows every amount of the native coin. */
export const NATIVE_DISPLAY_SYMBOL = 'REZA';

/** The fiat currencies that a user can choose, in the order of the settings. */
export const PrimaryCurrency = {
  Usd: 'USD',
  Eur: 'EUR',
  Rub: 'RUB',
  Gbp: 'GBP',
  Chf: 'CHF',
  Cny: 'CNY',
  Krw: 'KRW',
  Idr: 'IDR',
  Inr: 'INR',
  Jpy: 'JPY',
} as const;
export type PrimaryCurrency = (typeof PrimaryCurrency)[keyof typeof PrimaryCurrency];

/** `end` puts the symbol after the number. */
export const CurrencySymbols: Readonly<Record<PrimaryCurrency, { symbol: string; end: boolean; label: string }>> = {
  USD: { symbol: '$', end: true, label: 'U.S. Dollar' },
  EUR: { symbol: '€', end: true, label: 'Euro' },
  RUB: { symbol: '₽', end: true, label: 'Russian Ruble' },
  GBP: { symbol: '£', end: true, label: 'British Pound' },
  CHF: { symbol: '\u20a3', end: true, label: 'Swiss Franc' },
  CNY: { symbol: '¥', end: true, label: 'Chinese Yuan' },
  KRW: { symbol: '₩', end: true, label: 'South Korean Won' },
  IDR: { symbol: 'Rp', end: true, label: 'Indonesian Rupiah' },
  INR: { symbol: '₹', end: true, label: 'Indian Rupee' },
  JPY: { symbol: '¥', end: true, label: 'Japanese Yen' },
};

const isPrimaryCurrency = (code: string): code is PrimaryCurrency => Object.hasOwn(CurrencySymbols, code);

/** A currency's symbol, or its code in capitals when the app has no symbol for it. */
export const currencySymbol = (code: string): string =>
  isPrimaryCurrency(code) ? CurrencySymbols[code].symbol : code.toUpperCase();

/** A fiat amount, given without a sign and with a "." separator, with its currency. */
export function formatCurrency(amount: string, code: string, negative = false): string {
  const number = addSpaceSeparators(amount);
  const symbolFirst = isPrimaryCurrency(code) && !CurrencySymbols[code].end;
  const text = symbolFirst ? `${currencySymbol(code)} ${number}` : `${number} ${currencySymbol(code)}`;
  return negative ? `-${text}` : text;
}

/** A decimal text with the device's own separator, ungrouped: for fields that are typed into. Shown amounts are `amountTexts`. */
export const formatAmount = (text: string): string => text.replace('.', () => decimalSeparator());
