/*
 * Renders a wallet item against a real store and taps it, checking what happens to the selection
 * and whether the screen is sent home. The first test goes through the default behaviour for three
 * kinds of wallet; the second hands the item a callback that takes the place of that behaviour.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { createStore, Provider } from 'jotai';
import { afterEach, expect, test, vi } from 'vitest';
import type { WalletAccount } from '@/core/appState/appState';
import { appStateAtom } from '@/core/appState/appStateAtom';
import { walletsSettingsAtom } from '@/core/preferences/walletSettings';
import { sharedStoragePersistence, storage } from '@/core/stores/storage';
import { saveAccounts } from '@/sync/accounts/saveAccounts';
import { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { ScreenActionsContext } from '../screenActions';
import { WalletItem } from './WalletItem';

// Both storages outlive a single test, so they are emptied to keep saved accounts and wallet
// settings from leaking into the next one.
afterEach(() => {
  cleanup();
  for (const store of [storage, sharedStoragePersistence]) store.clearAll();
});

/**
 * One byte repeated 32 times serves as both hash and keys, so a different `fill` gives a different
 * address.
 */
function account(fill: number): WalletAccount {
  const bytes = new Uint8Array(32).fill(fill);
  const address = new Address(0, bytes);
  const keys = { publicKey: bytes, secretKeyEnc: bytes, utilityKey: bytes };
  return { address, addressString: address.toString(), version: WalletVersions.v4R2, ...keys };
}
const [first, second, removed] = [account(1), account(2), account(3)];

// The last two columns are the expected selected position and the number of calls to `openHome`.
// The removed wallet is left out of the saved accounts, so its tap must do neither.
test.each([
  ['another wallet', second, 1, 1],
  ['the selected wallet', first, 0, 1],
  ['a wallet that was removed', removed, 0, 0],
])('tapping %s', (_name, { address }, selected, timesHome) => {
  const store = createStore();
  store.set(saveAccounts, { addresses: [first, second], selected: 0 }, false);
  const before = store.get(appStateAtom);
  const openHome = vi.fn();
  render(
    <Provider store={store}>
      <ScreenActionsContext value={{ openHome }}>
        <WalletItem defaultName="Wallet 2" address={address} selected={address === first.address} isTestnet={false} />
      </ScreenActionsContext>
    </Provider>,
  );
  fireEvent.click(screen.getByRole('radio', { name: /Wallet 2/ }));
  expect(store.get(appStateAtom).selected).toBe(selected);
  // Compares by identity: where the selection stays at 0 the state must be the very same object,
  // which shows that nothing was written.
  expect(store.get(appStateAtom) === before).toBe(selected === 0);
  expect(openHome).toHaveBeenCalledTimes(timesHome);
});

test('a screen that asks for a choice gets it, and nothing else changes', () => {
  const store = createStore();
  // Settings are keyed by the address string. The name stored here has to win over `defaultName`,
  // which is why the item is looked up as Savings.
  store.set(walletsSettingsAtom, { [second.addressString]: { name: 'Savings', avatar: 0, color: 0 } });
  const [onSelect, openHome] = [vi.fn(), vi.fn()];
  render(
    <Provider store={store}>
      <ScreenActionsContext value={{ openHome }}>
        <WalletItem defaultName="Wallet 2" address={second.address} onSelect={onSelect} isTestnet={false} hideSelect />
      </ScreenActionsContext>
    </Provider>,
  );
  // `hideSelect` turns the row from a radio into a button, hence the other role.
  fireEvent.click(screen.getByRole('button', { name: /Savings/ }));
  expect(onSelect).toHaveBeenCalledExactlyOnceWith(second.address);
  expect(openHome).not.toHaveBeenCalled();
});
