/*
 * Checks that migrations run once, in time, and again after a failure, using the real stores and
 * the flags that the migrations leave in them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { clearAllErrorLogs } from '@/core/log';
import { sharedStoragePersistence, storage, storagePersistence } from '@/core/stores/storage';
import { migrateDontShowComments, runMigrations } from './migrations';

// The stores outlive a test, and a flag left behind would make the next one skip its migration.
afterEach(() => {
  for (const store of [storage, storagePersistence, sharedStoragePersistence]) store.clearAll();
  clearAllErrorLogs();
});

test('a migration runs once, before anything reads what it changes', async () => {
  const started = runMigrations();
  // Looked at before the await on purpose: the new value must be stored in the synchronous part of
  // the run, so that code which reads it right after the call sees it.
  expect(sharedStoragePersistence.getBoolean('screenProtectorState')).toBe(false);
  await started;
  expect(storage.getBoolean('flag-secure-module')).toBe(true);

  sharedStoragePersistence.set('screenProtectorState', true);
  await runMigrations();
  expect(sharedStoragePersistence.getBoolean('screenProtectorState')).toBe(true);
});

test('a migration that fails is tried again, and one for another platform never runs', async () => {
  const run = vi.fn(async () => {
    expect(storage.getBoolean('test')).toBeUndefined();
  });
  // The first start fails and sets no flag, the second succeeds and sets it, the third skips: two
  // calls in three starts.
  run.mockRejectedValueOnce(new Error('no window'));
  const list = [
    { key: 'test', isDue: true, run },
    { key: 'other', isDue: false, run },
  ];
  for (let start = 0; start < 3; start++) await runMigrations(list);
  expect(run).toHaveBeenCalledTimes(2);
  expect(storage.keys()).toEqual(['test']);
});

test('comments of spam stay hidden by default once, also after a network switch', () => {
  migrateDontShowComments();
  expect(storagePersistence.getBoolean('dontShowComments')).toBe(true);
  // Stands for the network switch. The flag lives in the other store and survives, so the default
  // isn't written again.
  storagePersistence.clearAll();
  migrateDontShowComments();
  expect(storagePersistence.keys()).toEqual([]);
});
