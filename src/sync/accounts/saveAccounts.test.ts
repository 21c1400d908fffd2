/*
 * Checks what saving accounts or switching the network leaves in the atoms, the storage and the
 * query cache. A second `createStore` plays a restart: it begins without atom values and has to
 * get them from storage. `rootStore`, storage and query cache outlive a test, so the last two are
 * emptied after each one, and tests that count origins first reset that list in `rootStore`.
 */
import { createStore } from 'jotai';
import { afterEach, expect, test, vi } from 'vitest';
import { getAppState, setAppState, type WalletAccount } from '@/core/appState/appState';
import { appStateAtom, selectedAccountSelector } from '@/core/appState/appStateAtom';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import { walletNumbersAtom } from '@/core/appState/walletNumbers';
import { originsToClearAtom } from '@/core/lifecycle/cardPage';
import { getIsTestnet } from '@/core/network';
import { rootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence, storage, storagePersistence, storageQuery } from '@/core/stores/storage';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { saveAccounts } from './saveAccounts';
import { correctAddresses, switchNetwork } from './switchNetwork';

afterEach(() => {
  queryClient.clear();
  for (const store of [storage, storagePersistence, storageQuery, sharedStoragePersistence]) store.clearAll();
});

/**
 * The same `fill` gives the same key and so the same wallet. A v5R1 address differs between the
 * networks, a v4R2 address doesn't.
 */
function account(fill: number, version = WalletVersions.v4R2, isTestnet = false): WalletAccount {
  const publicKey = new Uint8Array(32).fill(fill);
  const { address } = contractFromPublicKey(publicKey, version, isTestnet);
  const [secretKeyEnc, utilityKey] = [Uint8Array.of(fill), Uint8Array.of(fill)];
  return { address, addressString: address.toString(), publicKey, secretKeyEnc, utilityKey, version };
}
const [a, b] = [account(1), account(2)];
/**
 * The same wallet under its testnet text: duplicates have to be found by address, not by
 * `addressString`.
 */
const sameAsA = { ...account(1), addressString: a.address.toString({ testOnly: true }) };

// After the name come the accounts and selection given, those kept, and the account whose queries
// get invalidated. In the first row index 2 is the copy of `a`, so the selection moves to 0, where
// `a` itself stays.
test.each([
  ['a duplicate that was selected', [a, b, sameAsA], 2, [a, b], 0, undefined],
  ['a duplicate beside the selected one', [a, b, sameAsA], 1, [a, b], 1, b],
  ['a selection beyond the end', [a], 3, [a], 0, undefined],
  ['nothing', [], 0, [], -1, undefined],
])('saves %s', (_name, addresses, selected, kept, keptSelection, touchedAccount) => {
  const root = createStore();
  const given = Object.freeze({ addresses, selected });
  // Only a query that exists can be marked invalid. Null counts as data, while undefined would
  // create no entry.
  for (const { addressString } of addresses) queryClient.setQueryData(queries.account(addressString).lite, null);
  rootStore().set(originsToClearAtom, []);
  root.set(ledgerAddressAtom, 'EQ');

  root.set(saveAccounts, given, false);
  expect(root.get(appStateAtom)).toEqual({ addresses: kept, selected: keptSelection });
  expect(getAppState()).toEqual({ addresses: kept, selected: keptSelection });
  const touched = queryClient.getQueryCache().findAll({ predicate: ({ state }) => state.isInvalidated });
  expect(touched.map(({ queryKey }) => queryKey[1])).toEqual(touchedAccount ? [touchedAccount.addressString] : []);
  expect([storage.getString('app_ledger_selected'), root.get(ledgerAddressAtom)]).toEqual([undefined, null]);
  expect(rootStore().get(originsToClearAtom)).toHaveLength(2);
});

test('a wallet keeps its number as long as it is there, and no later one gets it', () => {
  const v5 = account(3, WalletVersions.v5R1);
  // A device that was filled before there were numbers, with a removal as its first change.
  setAppState({ addresses: [a, v5], selected: 0 }, false);
  const root = createStore();
  const numbersAfter = (addresses: WalletAccount[]) => {
    root.set(saveAccounts, { addresses, selected: 0 }, false);
    return [...root.get(walletNumbersAtom).values()];
  };
  // Numbers follow the places in the stored list: `a` had 1, and `v5` keeps 2 although it is now
  // alone.
  expect(numbersAfter([v5])).toEqual([2]);
  expect(storage.getString('walletNumbers')).not.toContain(a.address.toRawString());
  expect(numbersAfter([v5, b])).toEqual([2, 3]);
  expect(numbersAfter([v5])).toEqual([2]);

  root.set(switchNetwork, true);
  const restarted = createStore();
  expect([...restarted.get(walletNumbersAtom)]).toEqual([[getAppState().addresses[0]?.address.toRawString(), 2]]);
  // 1 and 3 have been used by `a` and `b`, so the returning `a` gets 4. Once the list has been
  // empty, counting begins at 1 again.
  expect(numbersAfter([v5, a])).toEqual([2, 4]);
  expect(numbersAfter([])).toEqual([]);
  expect(numbersAfter([b])).toEqual([1]);
});

test('a network switch takes accounts and flag along and empties what belongs to the other network', () => {
  const root = createStore();
  const v5 = account(3, WalletVersions.v5R1);
  root.set(saveAccounts, { addresses: [a, v5], selected: 1 }, false);
  for (const store of [storagePersistence, storageQuery, sharedStoragePersistence]) store.set('key', 'value');

  root.set(switchNetwork, true);
  const expected = account(3, WalletVersions.v5R1, true).address;
  // If both networks gave the same address, the checks below couldn't show that it was converted.
  expect(expected.equals(v5.address)).toBe(false);
  expect(root.get(selectedAccountSelector)?.addressString).toBe(expected.toString({ testOnly: true }));
  expect(getAppState().addresses.map(({ address }) => address)).toEqual([a.address, expected]);
  expect(getIsTestnet()).toBe(true);
  // The shared store keeps its entry through the switch, while the other two are emptied.
  expect([storagePersistence, storageQuery, sharedStoragePersistence].map((store) => store.keys())).toEqual([
    [],
    [],
    ['key'],
  ]);
});

test("on a full device, the next start still knows that the card pages' data has to go", () => {
  rootStore().set(originsToClearAtom, []);
  const full = vi.spyOn(sharedStoragePersistence, 'set').mockImplementation(() => {
    throw new Error('The device is full');
  });
  createStore().set(saveAccounts, { addresses: [a, b], selected: 1 }, false);
  full.mockRestore();
  // This new store has no atom values from the save, so both origins must be found outside it, in
  // spite of the failed `set`.
  expect(createStore().get(originsToClearAtom)).toHaveLength(2);
});

test('a switch without accounts leaves a record that waits for its upgrade', () => {
  storage.set('app_state', '{"version":1}');
  // There is no account to convert here, and writing an empty list back would destroy the old
  // record.
  createStore().set(switchNetwork, true);
  expect(storage.getString('app_state')).toBe('{"version":1}');
});

test('at start, an account that was left on the other network is put right', () => {
  setAppState({ addresses: [a, account(3, WalletVersions.v5R1, true)], selected: 1 }, false);
  correctAddresses();
  expect(getAppState()).toEqual({ addresses: [a, account(3, WalletVersions.v5R1)], selected: 1 });
});
