/*
 * Compared one way only, add(1) would match the remembered add(1, 5) and answer 6.
 */
import { expect, test } from 'vitest';
import { rememberLast } from './rememberLast';

test('an argument that was left out is no other', () => {
  const add = rememberLast((one: number, other: number = 1) => one + other);
  expect([add(1), add(1, 5), add(1)]).toEqual([2, 6, 2]);
});
