/*
 * Checks that only the newest phrase left can be taken, by its own id and a single time.
 */
import { expect, test } from 'vitest';
import { leavePhrase, takePhrase } from './newPhrase';

test('a phrase is handed over once, and a newer one takes its place', () => {
  const older = leavePhrase('older');
  const newer = leavePhrase('newer');
  expect([takePhrase(undefined), takePhrase(older), takePhrase(newer), takePhrase(newer)]).toEqual([
    undefined,
    undefined,
    'newer',
    undefined,
  ]);
});
