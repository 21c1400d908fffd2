/*
 * Gives the builder hostile route parameters and compares the whole query.
 */
import { expect, test } from 'vitest';
import { buyPageAddress } from './pageAddresses';

test('no parameter of the route changes who gets the coins', () => {
  // The last name would bring in a second `address` if its ampersand stayed unencoded.
  const hostile = { address: 'Thief', partner: 'x', fix_address: 'false', fix_cur_to: 'false', 'a&address': 'b c#' };
  expect(new URL(buyPageAddress('Mine', { ...hostile, cur_from: 'EUR' })).search).toBe(
    '?partner=quillon&address=Mine&cur_from=EUR&cur_to=TON&fix_cur_to=true&fix_address=true&a%26address=b+c%23',
  );
});
