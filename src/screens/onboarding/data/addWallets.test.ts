import { beforeEach, expect, test } from 'vitest';
import { getAppState } from '@/core/appState/appState';
import { isAddressSecured } from '@/core/appState/backupMarks';
import { rootStore } from '@/core/stores/rootStore';
import { storage } from '@/core/stores/storage';
import { accountsOfPhrase } from '@/security/keys/accountsOfPhrase';
import { saveAccounts } from '@/sync/accounts/saveAccounts';
import { WalletVersions } from '@/ton/wallets/versions';
import { addWallets, removeWallets } from './addWallets';

beforeEach(() => {
  rootStore().set(saveAccounts, { addresses: [], selected: -1 }, false);
  storage.clearAll();
});

const both = [WalletVersions.v5R1, WalletVersions.v4R2];
const accountsOf = async (phrase: string) =>
  (await accountsOfPhrase(phrase.split(' '), both, false)).map((account) => ({
    ...account,
    secretKeyEnc: Uint8Array.of(1),
    // Too short to be sealed, whether another file has loaded the device key or not.
    utilityKey: Uint8Array.of(2),
  }));

test('accounts join the list one after another, and going back takes exactly those that were new', async () => {
  const [v5, v4] = await accountsOf('some words');
  const others = await accountsOf('other words');
  expect(addWallets([v4!], false)).toEqual([v4]);

  // A first phrase, half of which was there; another one came while the user hesitated.
  const added = addWallets([v5!, v4!], false);
  expect(getAppState()).toEqual({ addresses: [v4, v5], selected: 0 });
  expect(addWallets(others, false)).toEqual(others);
  expect(getAppState()).toEqual({ addresses: [v4, v5, ...others], selected: 3 });
  expect([v4!, v5!, ...others].every(({ address }) => isAddressSecured(address, true))).toBe(true);

  expect(addWallets([v5!], false)).toEqual([]);
  expect(getAppState()).toEqual({ addresses: [v4, v5, ...others], selected: 1 });

  removeWallets(added, false);
  expect(getAppState()).toEqual({ addresses: [v4, ...others], selected: 2 });
  removeWallets([v4!, ...others], false);
  expect(getAppState()).toEqual({ addresses: [], selected: -1 });
});
