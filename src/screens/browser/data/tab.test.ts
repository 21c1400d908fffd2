/*
 * Checks the arithmetic of the browser's header and the choice of its pane, each as a table of
 * inputs and results.
 */
import { expect, test } from 'vitest';
import { headerShifts } from './headerShifts';
import { panesOf, selectionAfter } from './panes';

/**
 * The same third argument for each row, so the results differ only by offset and inset.
 */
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
  ['extensions', true, 'listings', false],
  ['extensions', true, 'extensions', true],
  ['listings', false, 'extensions', true],
  ['extensions', false, 'extensions', false],
  ['connections', true, 'connections', false],
  ['connections', false, 'connections', false],
] as const)('%s selected, listings %s now: %s; chosen: %s', (selected, hasListings, next, isChosen) => {
  expect(selectionAfter(selected, hasListings, isChosen)).toBe(next);
  // The next selection has to be among the panes shown for the same flag: "listings" gives way to
  // "extensions" when the listings vanish, even if the user chose it.
  expect(panesOf(hasListings)).toContain(next);
});
