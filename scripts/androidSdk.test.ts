/*
 * Checks the search for the SDK against real folders in a temporary home, going from no folder at
 * all to a named one that wins over the usual one.
 */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { findAndroidSdk } from './androidSdk';

afterEach(() => vi.unstubAllEnvs());

test('finds the SDK where it is named, or where Android Studio puts it, and names it to Gradle', () => {
  const home = mkdtempSync(join(tmpdir(), 'quillon-sdk-'));
  const found = (named: Record<string, string>) => {
    vi.stubEnv('HOME', home);
    // A name left out is stubbed with undefined, which unsets it. That also clears the
    // ANDROID_HOME that the call before has written.
    for (const name of ['ANDROID_HOME', 'ANDROID_SDK_ROOT']) vi.stubEnv(name, named[name]);
    return [findAndroidSdk(), process.env.ANDROID_HOME];
  };
  expect(found({})).toEqual([undefined, undefined]);
  const [usual, other] = ['Android/Sdk', 'other'].map((folder) => join(home, folder));
  for (const folder of [usual!, other!]) mkdirSync(folder, { recursive: true });
  // A named folder that doesn't exist is passed over.
  expect(found({ ANDROID_HOME: '/gone' })).toEqual([usual, usual]);
  expect(found({ ANDROID_SDK_ROOT: other! })).toEqual([other, other]);
  rmSync(home, { recursive: true });
});
