import { captureError } from '@/core/log';
import { storage, storagePersistence } from '@/core/stores/storage';
import { isAndroid } from '@/platform/os';
import { toggleSecureScreen } from '@/platform/screenCapture';
import { storeScreenProtectorState } from '@/security/lock/screenProtector';

interface Migration {
  /** Holds true in the default store once the migration has run. */
  key: string;
  isDue: boolean;
  run: () => void | Promise<void>;
}

const migrations: Migration[] = [{ key: 'flag-secure-module', isDue: isAndroid, run: migrateFlagSecureModule }];

/** Runs every migration that this installation hasn't had. One that fails is tried again at the next start. */
export async function runMigrations(list: readonly Migration[] = migrations): Promise<void> {
  for (const { key, isDue, run } of list) {
    if (!isDue || storage.getBoolean(key)) continue;
    try {
      await run();
      storage.set(key, true);
    } catch (error) {
      captureError(error, `runMigrations:${key}`);
    }
  }
}

async function migrateFlagSecureModule(): Promise<void> {
  storeScreenProtectorState(false);
  await toggleSecureScreen(false);
}

/** Comments of spam transactions are hidden until the user says otherwise. */
export function migrateDontShowComments(): void {
  if (storage.getBoolean('spamCommentsMigrated')) return;
  storagePersistence.set('dontShowComments', true);
  storage.set('spamCommentsMigrated', true);
}
