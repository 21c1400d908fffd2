/*
 * Checks when the app lock comes due by moving a fake clock up to, past and back from the ten
 * minutes. `advanceTimersByTime` lets time pass, while `setSystemTime` just sets the wall clock,
 * as a user could.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { errorLogStorage, sharedStoragePersistence, storage } from '@/core/stores/storage';
import { isAuthTimedOut, shouldLockApp, updateLastAuthTimestamp } from './lock';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  errorLogStorage.clearAll();
  storage.clearAll();
  sharedStoragePersistence.clearAll();
});

test('the lock is due ten minutes after the last authentication, and whenever nobody can tell', () => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  // Nothing is stored yet, so the last time counts as 0 and far more than ten minutes have passed.
  expect(isAuthTimedOut()).toBe(true);
  updateLastAuthTimestamp();
  vi.advanceTimersByTime(600_000);
  expect(isAuthTimedOut()).toBe(false);
  vi.advanceTimersByTime(1);
  expect([isAuthTimedOut(), shouldLockApp()]).toEqual([true, false]);
  sharedStoragePersistence.set('lockAppWithAuthState', true);
  expect(shouldLockApp()).toBe(true);

  updateLastAuthTimestamp();
  expect(shouldLockApp()).toBe(false);
  // One second back is within the 2000 ms of tolerance, but the stored time now lies 1000 ms in
  // the future, and that alone locks.
  vi.setSystemTime(Date.now() - 1000);
  expect(shouldLockApp()).toBe(true);
});

test('setting the clock back into the ten minutes does not skip the lock', () => {
  const now = 1_700_000_000_000;
  vi.useFakeTimers({ now });
  updateLastAuthTimestamp();
  vi.advanceTimersByTime(600_001);
  vi.setSystemTime(now + 1000);
  expect(isAuthTimedOut()).toBe(true);
});

test('a clock that was set back at all locks, also where the other one stood still in sleep', () => {
  const now = 1_700_000_000_000;
  vi.useFakeTimers({ now });
  updateLastAuthTimestamp();
  vi.advanceTimersByTime(60_000);
  vi.setSystemTime(now + 59_000);
  expect(isAuthTimedOut()).toBe(false);
  vi.setSystemTime(now + 30_000);
  expect(isAuthTimedOut()).toBe(true);

  updateLastAuthTimestamp();
  expect(isAuthTimedOut()).toBe(false);
  vi.setSystemTime(now + 3_600_000);
  expect(isAuthTimedOut()).toBe(true);
  // The wall clock now says that 60 seconds have passed. The check before this one has seen the
  // clock an hour ahead, and the drop from there gives it away.
  vi.setSystemTime(now + 90_000);
  expect(isAuthTimedOut()).toBe(true);
});

test('a full device still opens to whoever has the right code', () => {
  vi.spyOn(storage, 'set').mockImplementation(() => {
    throw new Error('No space left');
  });
  expect(updateLastAuthTimestamp).not.toThrow();
});
