/*
 * Runs the reset hook against the app's stores with three made-up accounts, the second of them
 * selected, and looks at what is left. The restart and the card service are mocks. Each store gets
 * the entry `mine` before a test, which shows afterwards whether that store was wiped.
 */
import { cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getAppState, setAppState, type WalletAccount } from '@/core/appState/appState';
import { RebootContext } from '@/core/lifecycle/reboot';
import { renewRootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence, storage, storagePersistence } from '@/core/stores/storage';
import { queryClient } from '@/sync/cache/queryClient';
import { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { useLogoutAndReset } from './logoutAndReset';

/**
 * Each account's hash is one byte repeated 32 times, so the three addresses differ and a removal
 * by address hits exactly one.
 */
const accountOf = (fill: number): WalletAccount => {
  const address = new Address(0, new Uint8Array(32).fill(fill));
  const keys = { publicKey: address.hash, secretKeyEnc: new Uint8Array(72), utilityKey: new Uint8Array(64) };
  return { address, addressString: address.toString(), version: WalletVersions.v5R1, ...keys };
};
const [first, second, third] = [1, 2, 3].map(accountOf) as [WalletAccount, WalletAccount, WalletAccount];

const stores = [storage, sharedStoragePersistence, storagePersistence];
const reboot = vi.fn();
const clearCard = vi.fn(async () => {});
const prepare = () => {
  const wrapper = ({ children }: { children: ReactNode }) => <RebootContext value={reboot}>{children}</RebootContext>;
  return renderHook(() => useLogoutAndReset(clearCard), { wrapper }).result.current;
};

beforeEach(() => {
  for (const store of stores) store.set('mine', 'yes');
  setAppState({ addresses: [first, second, third], selected: 1 }, false);
  renewRootStore();
});

afterEach(() => {
  cleanup();
  // Both mocks are shared by the tests, and the calls of one would count in the next.
  vi.clearAllMocks();
  for (const store of stores) store.clearAll();
});

test('a full reset leaves an empty device, and starts the app anew', () => {
  queryClient.setQueryData(['balance'], 1);
  prepare()(true);
  expect(stores.map((store) => store.getString('mine'))).toEqual([undefined, undefined, undefined]);
  // The wipe clears the stores first and then writes these three anew: no accounts, no biometrics,
  // no passcode.
  expect(storage.keys().sort()).toEqual(['app_state', 'biometrics-state', 'passcode-state']);
  expect(getAppState()).toEqual({ addresses: [], selected: -1 });
  expect(queryClient.getQueryData(['balance'])).toBeUndefined();
  expect(reboot).toHaveBeenCalledTimes(1);
});

test('one wallet can go, and takes everything with it only as the last', () => {
  const removeSelected = () => prepare()(false);
  removeSelected();
  // Index 1 was selected and goes. The selection falls back to 0, so the next call removes
  // `first`.
  expect(getAppState()).toMatchObject({ addresses: [first, third], selected: 0 });
  expect(clearCard).toHaveBeenLastCalledWith(second.addressString);
  removeSelected();
  expect([getAppState().addresses, storage.getString('mine')]).toMatchObject([[third], 'yes']);
  expect(reboot).not.toHaveBeenCalled();

  // No wallet is left after this one, so the same call now wipes and restarts as a full reset
  // does.
  removeSelected();
  expect([getAppState().addresses, storage.getString('mine')]).toEqual([[], undefined]);
  expect(reboot).toHaveBeenCalledTimes(1);
});
