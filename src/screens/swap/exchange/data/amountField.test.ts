/*
 * Checks the texts of the amount field and the number texts around it. Each typed case runs
 * `editAmount` and then `requestedAmount` on its result, so what is shown and what is requested
 * are checked as a pair. The stubbed `navigator` is undone after each test, or its comma would
 * leak into the others.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { editAmount, FIRST_MAXIMUM, fittedFontSize, maximumOf, nudgedLimit, requestedAmount } from './amountField';
import { orderRateText, rateText, receivedText } from './decimals';

afterEach(() => void vi.unstubAllGlobals());

/**
 * High enough that the maximum never steps in. The rows with it show that digits survive beyond a
 * double's exact range, as in 9007199254740993, which is 2^53 + 1.
 */
const HUGE = 10n ** 30n;

test.each([
  // Typed, shown before, maximum, shown, requested.
  ['007', '00', FIRST_MAXIMUM, '7', '7'],
  ['0', '', FIRST_MAXIMUM, '0', null],
  ['', '5', FIRST_MAXIMUM, '', null],
  ['0.', '0', FIRST_MAXIMUM, '0.', '0'],
  ['12345', '1 234', FIRST_MAXIMUM, '12 345', '12345'],
  [' 005', '1 005', FIRST_MAXIMUM, '5', '5'],
  ['1.1234567', '1.123456', FIRST_MAXIMUM, '1.123456', '1.123456'],
  ['1 000 000.1', '1 000 000.', FIRST_MAXIMUM, '1 000 000', '1000000'],
  ['1 000 0001', '1 000 000', maximumOf('1000.5500009')!, '1 000.55', '1000.55'],
  ['9007199254740993', '', HUGE, '9 007 199 254 740 993', '9007199254740993'],
  ['9999999999.999999', '', HUGE, '9 999 999 999.999999', '9999999999.999999'],
])('"%s" typed over "%s"', (typed, previous, maximum, shown, requested) => {
  const text = editAmount(typed, previous, maximum);
  expect([text, requestedAmount(text)]).toEqual([shown, requested]);
});

test('a device with a comma shows one, and the request has a point', () => {
  vi.stubGlobal('navigator', { language: 'de-DE' });
  const text = editAmount('1234.5', '', FIRST_MAXIMUM);
  expect([text, requestedAmount(text)]).toEqual(['1 234,5', '1234.5']);
  // The maximum is 1000.5 in millionths. It replaces the 2000, and is shown with the comma too.
  expect(editAmount('2000', '', 1_000_500_000n)).toBe('1 000,5');
});

// The step is one unit of the last digit written, so 0.5 becomes 0.6. A whole number counts as
// having two decimals: 25 becomes 25.01.
test.each([
  ['min', '25', '25.01'],
  ['min', '0.5', '0.6'],
  ['max', '100', '99.99'],
  ['min', '10.90', '10.91'],
  ['min', '100.9', '101'],
  ['max', '9007199254740993.5', '9007199254740993.4'],
  ['min', 'soon', null],
  ['min', undefined, null],
] as const)('the %s limit %s reads %s', (limitType, from, shown) => {
  // `other` has the wrong shape on purpose: it must not spoil the limit beside it.
  expect(nudgedLimit({ limitType, limits: { [limitType]: { from }, other: 1 } })).toBe(shown);
});

test('a long amount gets a smaller font, down to 8', () => {
  const sizes = [
    fittedFontSize('1 000', 100),
    fittedFontSize('1 000 000.25', 100),
    fittedFontSize('9'.repeat(30), 100),
  ];
  // Twelve characters need 12 × 0.6 × 17 = 122.4, so a width of 100 gives 17 × 100 / 122.4, cut to
  // 13.
  expect(sizes).toEqual([17, 13, 8]);
  expect(fittedFontSize('9'.repeat(30), 79)).toBe(17);
});

test('what is received is never below 0, and what is no number shows nothing', () => {
  const received = [
    receivedText('10', '0.5'),
    receivedText('0.3', '0.29999'),
    receivedText('1', '2'),
    receivedText(null, null),
  ];
  expect(received).toEqual(['9.5', '0.00001', '0', '0']);
  expect([receivedText('many', '1'), rateText(0), rateText(1 / 0), rateText(Number('x'))]).toEqual(['', '', '', '']);
});

test("an order's page names the rate of the form", () => {
  expect(['0.000016129032', '0.5', '3', '0'].map(orderRateText)).toEqual(['62 000', '2', '0.3333', '']);
});
