/*
 * Pins what a transaction's card shows: its signed amount, its icon and its lines of text. Each
 * case goes through the element builder first, so defaults, the lower-cased category and the
 * parsed date are part of what is tested.
 */
import { expect, test } from 'vitest';
import { createTxElement as tx } from './elements';
import { formatTxAmount, txIcon, txLines } from './txCard';

// An amount that is already negative gets no second minus. Without a currency, or with an amount
// such as "1e9" or "1,5", the text is empty and `isNeg` is false.
test.each([
  ['1234.5', 'USD', 'PURCHASE', '-1 234.5 $'],
  ['3', 'EUR', 'PURCHASE_FAILED', '-3 €'],
  ['3', 'EUR', 'WITHDRAWAL', '-3 €'],
  ['3', 'EUR', 'PURCHASE_REVERSAL', '3 €'],
  ['20', 'usd', 'DEPOSIT', '20 USD'],
  ['20', 'constructor', 'constructor', '20 CONSTRUCTOR'],
  ['-123', 'EUR', 'PURCHASE', '-123 €'],
  ['-123', 'EUR', undefined, '-123 €'],
  ['20', undefined, 'PURCHASE', ''],
  ['1e9', 'EUR', 'PURCHASE', ''],
  ['1,5', 'EUR', 'PURCHASE', ''],
])('%s %s as %s reads %j', (amount, currency, category, text) =>
  expect(formatTxAmount(tx({ amount, currency, category }))).toEqual({ text, isNeg: text.startsWith('-') }),
);

const logo = 'https://shop.test/logo.png';

// Names such as "toString" exist on every plain object, and must still count as unknown
// categories.
test.each([
  ['PURCHASE', logo, { logo }],
  ['PURCHASE', undefined, undefined],
  ['PURCHASE', 'file:///logo.png', undefined],
  ['PURCHASE_REVERSAL', 'data:image/png;base64,AA==', { name: 'refund', on: 'divider' }],
  ['DEPOSIT', logo, { name: 'arrowDown', on: 'accentGreen' }],
  ['CARD_MANAGEMENT', logo, undefined],
  ['toString', logo, undefined],
])('the icon of %s with the logo %s', (category, merchantLogo, icon) =>
  expect(txIcon(tx({ category, merchantLogo }))).toEqual(icon),
);

// `Object.values` compares by position, so the order of the fields that `txLines` returns matters
// here. The ten-character hash shows its first eight and last six, which overlap.
test.each([
  [
    { type: 'nuvela', merchant: 'Bakery', title: 'T', merchantCategory: 'RESTAURANTS' },
    ['Bakery', 'Restaurants', '', ''],
  ],
  [{ type: 'nuvela', title: 'T', merchantCategory: 'constructor', date: 'soon' }, ['T', 'Nuvela Transaction', '', '']],
  [{ merchant: 'Bakery', merchantCategory: 'travel' }, ['TON Transaction', 'TON Transaction', '', '']],
  [{ type: 'valueOf', hash: '0123456789' }, [' Transaction', ' Transaction', '', '01234567...456789']],
  [{ type: 'solana', date: '2020-03-04T12:00' }, ['Solana Transaction', 'Solana Transaction', 'March 4th, 2020', '']],
])('the lines of %j', (attributes, lines) => expect(Object.values(txLines(tx(attributes)))).toEqual(lines));
