/*
 * Tests how wallets leave the device, through the hook that screens use and through forgetWallet
 * directly. Each test starts with three accounts, the second selected, and a marker in each of the
 * stores, which shows whether a wipe took place. Mocks stand for the reboot, the navigation and
 * one feature's clean-up, while app state, stores and query cache are real.
 */
import { cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getAppState, setAppState, type WalletAccount } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { RebootContext } from '@/core/lifecycle/reboot';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import { renewRootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence, storage, storagePersistence } from '@/core/stores/storage';
import { allAnswers, queryClient } from '@/sync/cache/queryClient';
import { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { type CleanUps, forgetWallet, setCleanUps } from './forgetWallet';
import { useLogoutAndReset } from './logoutAndReset';

/**
 * The same number gives an equal address again, and different numbers give different keys too. So
 * accountOf(4) is an account that the device doesn't have.
 */
const accountOf = (fill: number): WalletAccount => {
  const address = new Address(0, new Uint8Array(32).fill(fill));
  const keys = { publicKey: address.hash, secretKeyEnc: new Uint8Array(72), utilityKey: new Uint8Array(64) };
  return { address, addressString: address.toString(), version: WalletVersions.v5R1, ...keys };
};
const [first, second, third] = [1, 2, 3].map(accountOf) as [WalletAccount, WalletAccount, WalletAccount];

// No navigator is mounted here, and removing one wallet of several navigates to Home.
vi.mock('@/navigation/navigate');

const stores = [storage, sharedStoragePersistence, storagePersistence];
const reboot = vi.fn();
const cleanUp = vi.fn<CleanUps[string]>();
/**
 * Its gone has already resolved, so the second pass over the answers doesn't wait for any screen.
 */
const screens = { reboot, showHome: vi.fn(), gone: Promise.resolve() };
/**
 * Renders the hook anew at each call and returns its function, which takes true for a full reset
 * and false for the selected wallet alone.
 */
const prepare = () => {
  const wrapper = ({ children }: { children: ReactNode }) => <RebootContext value={reboot}>{children}</RebootContext>;
  return renderHook(() => useLogoutAndReset(), { wrapper }).result.current;
};

beforeEach(() => {
  for (const store of stores) store.set('mine', 'yes');
  setAppState({ addresses: [first, second, third], selected: 1 }, false);
  renewRootStore();
  setCleanUps({ cleanUp });
});

afterEach(() => {
  cleanup();
  queryClient.clear();
  vi.clearAllMocks();
  clearAllErrorLogs();
  for (const store of stores) store.clearAll();
});

test('a full reset leaves an empty device, and starts the app anew', () => {
  queryClient.setQueryData(['balance'], 1);
  prepare()(true);
  expect(stores.map((store) => store.getString('mine'))).toEqual([undefined, undefined, undefined]);
  // The stores are cleared first. Afterwards the wipe writes the empty account list and the two
  // security states, which is why these keys are there.
  expect(storage.keys().sort()).toEqual(['app_state', 'biometrics-state', 'passcode-state']);
  expect(getAppState()).toEqual({ addresses: [], selected: -1 });
  expect(queryClient.getQueryData(['balance'])).toBeUndefined();
  // Features hear of every account, in list order, even though the whole device is emptied anyway.
  expect(cleanUp.mock.calls.map(([{ account }]) => account)).toEqual([first, second, third]);
  expect(reboot).toHaveBeenCalledTimes(1);
});

test('one wallet can go, and takes everything with it only as the last', () => {
  const removeSelected = () => prepare()(false);
  removeSelected();
  // The selected account is the one that left, so its index in the rest is -1, which is raised to
  // 0: the first account is selected next.
  expect(getAppState()).toMatchObject({ addresses: [first, third], selected: 0 });
  expect(cleanUp.mock.calls).toMatchObject([[{ account: second, heir: undefined }]]);
  removeSelected();
  // The marker is still there, so taking one of several wallets wipes no store.
  expect([getAppState().addresses, storage.getString('mine')]).toMatchObject([[third], 'yes']);
  expect(reboot).not.toHaveBeenCalled();

  // Now no account would remain, so the same call takes the path of a full reset.
  removeSelected();
  expect([getAppState().addresses, storage.getString('mine')]).toEqual([[], undefined]);
  expect(reboot).toHaveBeenCalledTimes(1);
});

test('only the named wallet goes, whichever is selected, and a failing clean-up stops no other', async () => {
  // One clean-up throws at once and one rejects later. The mock stands last, so its calls prove
  // that neither stopped the loop.
  setCleanUps({ failing: () => JSON.parse('{'), late: () => Promise.reject(new Error('Late')), cleanUp });
  forgetWallet(accountOf(4).address, screens);
  // An unknown address returns before any clean-up or navigation.
  expect([cleanUp.mock.calls, screens.showHome.mock.calls]).toEqual([[], []]);

  forgetWallet(first.address, screens);
  // The second account stays selected, but its index moves from 1 to 0 because the one before it
  // left. Below, the third moves from 2 to 1 in the same way.
  expect(getAppState()).toMatchObject({ addresses: [second, third], selected: 0 });
  setAppState({ addresses: [first, second, third], selected: 2 }, false);
  forgetWallet(first.address, screens);
  expect(getAppState()).toMatchObject({ addresses: [second, third], selected: 1 });
  expect(cleanUp).toHaveBeenCalledTimes(2);
  // Errors are logged from a promise's catch, after forgetWallet has returned, hence the wait.
  await vi.waitFor(() => expect(getErrorLogs().map(({ url }) => url)).toContain('forgetWallet:late'));
  expect(getErrorLogs()[0]?.url).toBe('forgetWallet:failing');
});

test('answers go at once, and again when the screens have gone; those of the key only with its last account', async () => {
  // Has the third account's address but the second's public key, so both share one Solana address.
  const twin = { ...third, publicKey: second.publicKey, version: WalletVersions.v4R2 };
  setAppState({ addresses: [first, second, twin], selected: 1 }, false);
  const solana = ['solana', solanaAddressFromPublicKey(second.publicKey)];
  const others = ['account', first.addressString];
  const keys = () => allAnswers().map(({ queryKey }) => queryKey);
  // Two cached answers that tie a jetton wallet to the second account: 'asked' by the query for
  // its owner, 'met' by the metadata of a contract. Answers that name either wallet must go along
  // with the account.
  queryClient.setQueryData(['jettons', 'address', second.addressString, 'master', 'M'], 'asked');
  queryClient.setQueryData(['contractMetadata', 'met'], {
    jettonWallet: { owner: second.addressString, address: 'met' },
  });
  for (const key of [['account', 'asked'], ['contractInfo', 'met'], solana, others]) queryClient.setQueryData(key, 1);

  const { promise: gone, resolve } = Promise.withResolvers<void>();
  forgetWallet(second.address, { ...screens, gone });
  // Checked without a wait, as the first pass runs before forgetWallet returns. The Solana answer
  // stays because the twin still uses that key.
  expect(keys()).toEqual([solana, others]);
  // Plays a screen that is still mounted and fetches again. This answer may go only after gone has
  // resolved, in the second pass.
  queryClient.setQueryData(['account', second.addressString], 1);
  resolve();
  await vi.waitFor(() => expect(keys()).toEqual([solana, others]));
  forgetWallet(twin.address, screens);
  // With the twin gone no account has the key, so its Solana answer goes too. What belongs to the
  // first account stays.
  expect(keys()).toEqual([others]);
});
