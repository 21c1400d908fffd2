/*
 * Checks which builds `readSettings` takes for local ones and what it raises for the others. Most
 * cases spoil a few values of `release`, which passes as it is.
 */
import { expect, test } from 'vitest';
import { release } from '../../phones/builds/release';
import { readSettings, settings } from './settings';

test('a build for real servers names every setting', () => {
  expect(readSettings({}).SERVICE_URL).toBe('http://127.0.0.1:4400');
  // An address with http keeps the build local, so the other settings fall back to their local
  // values.
  expect(readSettings({ SERVICE_URL: 'http://127.0.0.1:5000' })).toEqual({
    ...settings,
    SERVICE_URL: 'http://127.0.0.1:5000',
  });
  // A local build may leave settings out, but those it names are still checked for their form.
  expect(() => readSettings({ SERVICE_URL: 'nowhere' })).toThrow('EXPO_PUBLIC_SERVICE_URL is no web address');
  expect(readSettings(release)).toEqual(release);
  expect(() => readSettings({ ...release, TON_MAINNET_URL: undefined, HELIUS_API_KEY: '' })).toThrow(
    'EXPO_PUBLIC_TON_MAINNET_URL is missing\nEXPO_PUBLIC_HELIUS_API_KEY is missing',
  );
});

test('a build for real servers takes no example of the local network, and no value that the phones read otherwise', () => {
  const { TON_MAINNET_URL, WELL_KNOWN_APPS } = settings;
  expect(() => readSettings({ ...release, TON_MAINNET_URL, WELL_KNOWN_APPS })).toThrow(
    'EXPO_PUBLIC_TON_MAINNET_URL has an address without https\nEXPO_PUBLIC_WELL_KNOWN_APPS has an address without https',
  );
  // The faults come in the order of the local settings, not in that of the object given here.
  expect(() => readSettings({ ...release, WEB_HOST: 'https://wallet.example.com', BUILD_NUMBER: '1.2' })).toThrow(
    'EXPO_PUBLIC_BUILD_NUMBER is no whole number\nEXPO_PUBLIC_WEB_HOST is no host name',
  );
});
