import { expect, test } from 'vitest';
import { headerShifts } from './headerShifts';
import { panesOf, selectionAfter } from './panes';

const before = { search: 1, row: 1 };

test.each([
  [28.9, 0, { search: 0, row: 0 }],
  [29.9, 0, { search: 0, row: 1 }],
  [30, 0, { search: 81, row: 36 }],
  [72, 20, { search: 101, row: 56 }],
  [73, 0, { search: 81, row: 1 }],
  [119, 47, { search: 120, row: 75 }],
  [120, 47, { search: 120, row: 1 }],
])('the header at the offset %d below an inset of %d', (offset, inset, shifts) => {
  expect(headerShifts(offset, inset, before)).toEqual(shifts);
});

test.each([
  ['extensions', true, 'listings'],
  ['listings', false, 'extensions'],
  ['extensions', false, 'extensions'],
  ['connections', true, 'connections'],
  ['connections', false, 'connections'],
] as const)('%s selected, listings %s now: %s', (selected, hasListings, next) => {
  expect(selectionAfter(selected, hasListings)).toBe(next);
  expect(panesOf(hasListings)).toContain(next);
});
