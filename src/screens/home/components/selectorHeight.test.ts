/*
 * Checks sheet heights for one to four rows against a tall and short window.
 */
import { expect, test } from 'vitest';
import { selectorHeight } from './selectorHeight';

test('few wallets leave room above the sheet', () => {
  expect([1, 2, 3, 4].map((rows) => selectorHeight(rows, 844))).toEqual([422, 438, 590, undefined]);
  expect(selectorHeight(1, 667)).toBe(400);
});
