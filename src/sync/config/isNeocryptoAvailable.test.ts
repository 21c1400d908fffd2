/*
 * One blocked country, the device's or the store front's, is enough for a no, and so is an unknown
 * store front.
 */
import { expect, test } from 'vitest';
import { isNeocryptoAvailable } from './isNeocryptoAvailable';

test.each([
  ['DE', 'DEU', true],
  ['US', 'DEU', false],
  ['DE', 'USA', false],
  ['DE', 'PRK', false],
  ['DE', undefined, false],
])('in %s with the store front %s: %s', (countryCode, storeFrontCode, isAvailable) => {
  expect(isNeocryptoAvailable({ countryCode, storeFrontCode })).toBe(isAvailable);
});
