/*
 * Checks the texts of amounts in both directions: what a field makes of typed or pasted text, and
 * how coins, fiat values and exchange numbers are shown. Most expectations depend on the decimal
 * separator, so tests first set the device's language through `inLocale`. The modules can be
 * imported once at the top, since the separator is looked up at each call, and a test may switch
 * the locale halfway.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { jettonFiat } from '../assets/jettonFiat';
import { operationText } from './amountTexts';
import { CurrencySymbols, formatAmount, formatCurrency } from './currency';
import { addSpaceSeparators } from './digits';
import { fiatAmountText } from './fiat';
import { humanizeNumber, humanizeNumberAdaptive } from './humanizeNumber';
import { amountToInput, formatInputAmount } from './inputAmount';
import { isolateSuffix } from './isolate';
import { valueText } from './valueText';

const inLocale = (locale: string) => vi.spyOn(navigator, 'language', 'get').mockReturnValue(locale);
afterEach(() => {
  vi.restoreAllMocks();
});

// With no previous text, `readEntered` compares the text with itself, finds no change and treats
// it as typed. So "1,234.5" has two separators, of which the first counts: "1.2345". Of 16 digits
// in all, 14 whole ones leave room for two in the fraction.
test('typed amounts are cleaned, grouped and cut', () => {
  inLocale('en-US');
  const typing = (text: string, decimals = 9, previous?: string) => formatInputAmount(text, decimals, {}, previous);
  for (const [typed, shown] of [
    ['', ''],
    ['12345', '12 345'],
    ['1,234.5', '1.2345'],
    ['.', '0.'],
    ['007', '07'],
    ['0000', '0'],
    ['1.2.3', '1.23'],
    ['a1b 000 REZA', '1 000'],
    ['12345678901234567890', '1 234 567 890 123 456'],
    ['12345678901234.5678', '12 345 678 901 234.56'],
    ['1.1234567891', '1.123456789'],
  ] as const) {
    expect(typing(typed), typed).toBe(shown);
  }
  expect(typing('12.5', 0)).toBe('12.');
  // A deleted last digit: the blanks of the old grouping are dropped and the rest is grouped anew.
  expect(typing('12 34', 9, '12 345')).toBe('1 234');
  expect(formatInputAmount('12345678901234.5678', 9, { skipFormattingDecimals: true })).toBe('12 345 678 901 234.5678');
  expect(amountToInput(12_345_678_901_234_567_891_234_567_891n)).toBe('12 345 678 901 234 567 891.234567891');
});

// The second column is the result where a point is the decimal separator, the third where a comma
// is. Left out, the third is the second with a comma; null means refused. "1.234" and "1,234" are
// refused where their mark isn't the device's own, as it may stand for thousands or a fraction.
// "0,123" is clear, because no group of thousands starts with 0.
test.each<[string, inPoints: string | null, inCommas?: string | null]>([
  ['1,234.50', '1 234.50'],
  ['1.234,50', '1 234.50'],
  ['1 234.50 REZA', '1 234.50'],
  ['1,234,567', '1 234 567'],
  ['0.123', '0.123'],
  ['0,123', '0.123'],
  ['12,5', '12.5'],
  ['1.234', '1.234', null],
  ['1,234', null, '1,234'],
  ['1e-7', null],
  ['5 REZA (10 $)', null],
  ['$1’234.5', '1 234.5'],
  ['5 mln', null],
  ['5k', null],
  ['-5', null],
  ['1,23,456', null],
  ['5 10', null],
  ['12345678901234567', null],
  ['١٬٢٣٤٫٥', '1 234.5'],
])('a pasted "%s" means what it says, or is refused', (pasted, inPoints, inCommas = inPoints?.replace('.', ',')) => {
  for (const [locale, previous, shown] of [
    ['en-US', '7', inPoints],
    ['de-DE', '', inCommas],
  ] as const) {
    inLocale(locale);
    // A refused paste must leave the field as it was, "7" or empty.
    expect(formatInputAmount(pasted, 9, {}, previous), locale).toBe(shown ?? previous);
  }
});

// In the first row "00" lands behind "1 2". The whole text "1 20034.5" is badly grouped and fails,
// so the blanks around the paste go and "120034.5" is read instead. "1.52.5" makes no amount
// either way, and the old text stays.
test('a paste changes a part of an amount, or all of it', () => {
  inLocale('en-US');
  for (const [previous, text, shown] of [
    ['1 234.5', '1 20034.5', '120 034.5'],
    ['1 234', '1,234.5', '1 234.5'],
    ['1 234', '1234', '1 234'],
    ['1 234.5', '1,234.5', '1 234.5'],
    ['1.5', '1.52.5', '1.5'],
    // Typed.
    ['', '٥', '5'],
    ['12', '12٫', '12.'],
    ['1', '1,', '1.'],
  ] as const) {
    expect(formatInputAmount(text, 9, {}, previous), `${previous} to ${text}`).toBe(shown);
  }
});

test('the decimal separator is the device’s, when that is a comma or a point', () => {
  inLocale('de-DE');
  expect([formatInputAmount('.5', 9), formatInputAmount('1234,5', 9)]).toEqual(['0,5', '1 234,5']);
  expect([formatCurrency('1234.5', 'EUR'), valueText({ value: 1_500_000_000n })]).toEqual(['1 234,5 €', ['1', ',5']]);
  expect(formatAmount('1234.5')).toBe('1234,5');
  expect(operationText({ res: 'known.withdraw', options: { coins: '1234.5' } })).toMatch(/\b1\u00a0234,5 REZA/);
  // The Arabic separator is kept in fields that are typed into, but shown amounts fall back to a
  // point.
  inLocale('ar-EG');
  expect([formatCurrency('1234.5', 'EUR'), formatAmount('0.5')]).toEqual(['1 234.5 €', '0٫5']);
});

test('fiat amounts carry their currency', () => {
  inLocale('en-US');
  expect(formatCurrency('1234567.50', 'USD', true)).toBe('-1 234 567.50 $');
  expect(formatCurrency('1234.5', 'abc')).toBe('1 234.5 ABC');
  // `constructor` is inherited by every plain object, so a lookup that didn't ask for own keys
  // would find something that is no currency.
  expect(formatCurrency('1', 'constructor')).toBe('1 CONSTRUCTOR');
  expect(Object.keys(CurrencySymbols)).toEqual(['USD', 'EUR', 'RUB', 'GBP', 'CHF', 'CNY', 'KRW', 'IDR', 'INR', 'JPY']);
});

test('what an amount is worth', () => {
  inLocale('en-US');
  const price = { usd: 2, rates: { USD: 1, IDR: 16_250.5 } };
  const worth = (amount: bigint, currency = 'USD', usd = price.usd, hideCentsIfNull = false) =>
    fiatAmountText(amount, { ...price, usd }, currency, { hideCentsIfNull });
  expect(worth(1_500_000_000n)).toBe('3.00 $');
  expect(worth(-1_500_000_000n, 'IDR')).toBe('-48 751.50 Rp');
  // 0.004 coins at 2 are worth 0.008. Even 0.009999998, which would round to 0.01, still reads as
  // less than a cent; exactly one cent doesn't.
  expect([worth(4_000_000n), worth(-4_000_000n), worth(4_999_999n), worth(5_000_000n)]).toEqual([
    '<0.01$',
    '-<0.01$',
    '<0.01$',
    '0.01 $',
  ]);
  // Worth 10^-21, this falls below the smallest unit of 10^-18. The division gives 0, which
  // `fiatValue` raises to 1.
  expect(worth(1n, 'USD', 1e-12)).toBe('<0.01$');
  expect([worth(0n), worth(0n, 'USD', 2, true)]).toEqual(['0.00 $', '0 $']);
  // Beyond what a floating-point number holds exactly.
  expect(worth(90_071_992_547_409_939_990_000_000n, 'USD', 1)).toBe('90 071 992 547 409 939.99 $');
  // As a binary number 1.005 lies slightly below itself, and `toFixed(2)` would give "1.00". The
  // price has to be scaled by its decimal digits.
  expect(worth(1_000_000_000n, 'USD', 1.005)).toBe('1.01 $');
  for (const usd of [-2, 1e21, 1e300, Number.NaN, Number.POSITIVE_INFINITY]) {
    expect(worth(1_000_000_000n, 'USD', usd), `at ${usd}`).toBe('');
  }
  // No price yet, no rate yet.
  expect([worth(1n, 'USD', 0), worth(1_000_000_000n, 'EUR'), worth(1_000_000_000n, 'toString')]).toEqual(['', '', '']);
  // Test coins buy nothing.
  expect(fiatAmountText(1n, { usd: 2, rates: { USD: 0 } }, 'USD')).toBe('0.00 $');
  // A token whose own price is 0 has none.
  const token = { balance: 100n, decimals: 2, prices: { USD: 0, EUR: 3 } };
  expect([jettonFiat(token, 'USD', false).worth, jettonFiat(token, 'EUR', false).worth]).toEqual([
    null,
    3n * 10n ** 18n,
  ]);
});

// 0.001234 cut to two places would be 0.00, so its first digit is kept: "0.001". That holds only
// when the whole part is 0, so 1.004 reads "1". Forced zeros stop at the token's own decimals, six
// for 300. With 255 decimals the first digit stands too far out, and "<0.000000001" is shown.
test('shown amounts are cut, never rounded, and never read 0 when there is something', () => {
  inLocale('en-US');
  const shown = (value: bigint | string, precision?: number, forcePrecision?: boolean, decimals?: number) =>
    valueText({ value, precision, forcePrecision, decimals }).join('');
  for (const [text, expected] of [
    [shown(1_234_567_999_000_000n, 2), '1 234 567.99'],
    [shown('1500000000', 2), '1.5'],
    [shown('1500000000', 2, true), '1.50'],
    [shown(2_000_000_000n, 2), '2'],
    [shown(1_004_000_000n, 2), '1'],
    [shown(1_234_000n, 2), '0.001'],
    [shown(-1_234_000n, 2), '-0.001'],
    [shown(1_234_000n, 2, true), '0.001'],
    [shown(0n, 2, true), '0.00'],
    [shown(0n, 2), '0'],
    [shown(1_234_567_891n), '1.234567891'],
    [shown(1_234_567n, 2, false, 6), '1.23'],
    [shown(7n, 2, true, 0), '7'],
    [shown(300_000_000n, 9, true, 6), '300.000000'],
    [shown(5n, 2, false, 9), '0.000000005'],
    [shown(-5n, 2, true, 255), '-<0.000000001'],
    [shown(5n, undefined, false, 10), '0.0000000005'],
  ]) {
    expect(text).toBe(expected);
  }
});

// The blank stays outside the isolate, between a left-to-right mark and the symbol.
test('a symbol that is written from right to left is kept apart from its number', () => {
  expect(isolateSuffix('1 250', ' שקל').join('')).toBe('\u200e1 250\u200e \u2068שקל\u2069');
  expect(isolateSuffix('1 250', ' USD₮').join('')).toBe('1 250 USD₮');
});

// For 0.0000001234 the logarithm rounds down to -7, which gives 3 + 7 = 10 places. Zero gets no
// places, and its "0" must escape the cutting of trailing zeros, which would leave nothing.
test('exchange numbers are short', () => {
  inLocale('en-US');
  for (const [value, expected, asRate] of [
    [0, '0', '0'],
    ['1234.5678', '1 234.57', '1 234.5678'],
    [100, '100', '100'],
    [0.123456, '0.1235', '0.1235'],
    [0.99999, '1', '1'],
    [0.0000001234, '0.0000001234', '0.0000001234'],
    [1e30, `1${' 000'.repeat(10)}`, `1${' 000'.repeat(10)}`],
    [Number.NaN, '', ''],
  ] as const) {
    expect([humanizeNumberAdaptive(value), humanizeNumberAdaptive(value, true)]).toEqual([expected, asRate]);
  }
  expect(humanizeNumber(-2.5)).toBe('-2.5');
  // No blank may come between the sign and a full group of three.
  expect([addSpaceSeparators('-1234.5000'), addSpaceSeparators('-123')]).toEqual(['-1 234.5000', '-123']);
});
