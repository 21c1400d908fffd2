/*
 * Checks that a guarded callback runs once at most, and that a missing one does no harm.
 */
import { expect, test, vi } from 'vitest';
import { settleOnce } from './settleOnce';

test('only the first call gets through, also when the callback calls again or raises', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const heard: boolean[] = [];
  const settle: (ok: boolean) => void = settleOnce((ok: boolean) => {
    heard.push(ok);
    // Already settled by now, so this returns instead of recursing.
    settle(false);
    throw new Error('The page has gone');
  });
  settle(true);
  settle(false);
  expect(heard).toEqual([true]);
  expect(settleOnce(null)).not.toThrow();
});
