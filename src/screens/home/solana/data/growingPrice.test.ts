/*
 * Checks by how much a price grows in one second, and which stored prices the next showing starts
 * from.
 */
import { afterEach, expect, test } from 'vitest';
import { forgetGrowingPrice, growPrice, startingPrice } from './growingPrice';

afterEach(() => forgetGrowingPrice('me'));

test.each([
  ['a little above the market goes on', 1.085, true],
  ['below it is dropped', 1.079, false],
  ['far above it is dropped', 1.1, false],
])('a stored price %s', (_, price, isKept) => {
  const stored = growPrice('me', price, 1.08);
  // 1.08 cents a year are 0.0108 a year, here scaled up from one second.
  expect((stored - price) * 365 * 24 * 3600).toBeCloseTo(0.0108, 6);
  expect([startingPrice('me', 1.08), startingPrice('other', 1.08)]).toEqual([isKept ? stored : 1.08, 1.08]);
});
