import { createStore } from 'jotai';
import { RESET } from 'jotai/utils';
import { afterEach, expect, test, vi } from 'vitest';
import { settings } from './settings';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.resetModules();
});

async function open(applicationId: string) {
  vi.stubEnv('EXPO_PUBLIC_APPLICATION_ID', applicationId);
  const [network, { storage }] = await Promise.all([import('./network'), import('./stores/storage')]);
  storage.delete('isTestnet');
  return { ...network, storage, root: createStore() };
}

test('the stored flag decides, and a reset stores mainnet', async () => {
  const { root, networkAtom, getIsTestnet, storage } = await open('com.quillon.wallet');
  expect(root.get(networkAtom)).toEqual({ isTestnet: false });
  root.set(networkAtom, { isTestnet: true });
  expect([root.get(networkAtom).isTestnet, getIsTestnet()]).toEqual([true, true]);
  root.set(networkAtom, RESET);
  expect([getIsTestnet(), storage.getBoolean('isTestnet')]).toEqual([false, false]);
});

test('a sandbox edition stays on testnet', async () => {
  const { root, networkAtom, getIsTestnet, storage } = await open(settings.SANDBOX_APPLICATION_IDS.split(' ')[0]!);
  storage.set('isTestnet', false);
  root.set(networkAtom, { isTestnet: false });
  expect([root.get(networkAtom).isTestnet, getIsTestnet()]).toEqual([true, true]);
  expect(storage.getBoolean('isTestnet')).toBe(false);
});
