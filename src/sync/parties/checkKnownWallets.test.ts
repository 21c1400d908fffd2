/*
 * Feeds faulty and good lists to the check of known parties, first by a direct call and then
 * through a real start of the Expo command line, which shows that the check is wired into the
 * build.
 */
import { spawnSync } from 'node:child_process';
import { expect, test } from 'vitest';
import { settings } from '@/core/settings';
import { checkKnownWallets } from './checkKnownWallets';

const address = 'EQBvpWAdIMYj6BfrHqYnpmrYIQC46nXRxTO69tR9HZfZF39W';

test.each([
  [`okx=${address.slice(1)}`, 'is no address'],
  [`okz=${address}`, '"okz" names no party'],
  [`dex=${address}`, '"dex.name" is missing'],
  [`okx=${address}&dex=${address}&dex.name=A&dex.picture=https://a.b/c`, null],
])('the list %s: %s', (KNOWN_WALLETS, fault) => {
  // Only this one list is replaced. The others come from the current settings and have to be
  // valid, or the last row would throw as well.
  const check = () => checkKnownWallets({ ...settings, KNOWN_WALLETS });
  if (fault) expect(check).toThrow(fault);
  else expect(check).not.toThrow();
});

test.each([
  [{ EXPO_PUBLIC_SERVICE_URL: 'https://api.quillon.invalid' }, 'EXPO_PUBLIC_TON_MAINNET_URL is missing'],
  [{ EXPO_PUBLIC_KNOWN_WALLETS: 'okx=EQ' }, '"okx=EQ" is no address'],
])('with %j a build fails at its first step', { timeout: 60_000 }, (variables, fault) => {
  // A separate process reads the changed variables afresh, while the settings of this one are
  // already loaded.
  const { status, stderr } = spawnSync(process.execPath, ['node_modules/expo/bin/cli', 'config'], {
    env: { ...process.env, ...variables },
    encoding: 'utf8',
  });
  expect([status, stderr]).toEqual([1, expect.stringContaining(fault)]);
});
