import { expect, test } from 'vitest';
import { readSettings, settings } from './settings';

test('a build for real servers names every setting', () => {
  expect(readSettings({}).SERVICE_URL).toBe('http://127.0.0.1:4400');
  expect(readSettings({ SERVICE_URL: 'http://127.0.0.1:5000' })).toEqual({
    ...settings,
    SERVICE_URL: 'http://127.0.0.1:5000',
  });
  expect(() => readSettings({ SERVICE_URL: 'nowhere' })).toThrow('EXPO_PUBLIC_SERVICE_URL is no web address');
  const real = { ...settings, SERVICE_URL: 'https://api.quillon.invalid' };
  expect(readSettings(real)).toEqual(real);
  expect(() => readSettings({ ...real, TON_MAINNET_URL: undefined, HELIUS_API_KEY: '' })).toThrow(
    'EXPO_PUBLIC_TON_MAINNET_URL is missing\nEXPO_PUBLIC_HELIUS_API_KEY is missing',
  );
});
