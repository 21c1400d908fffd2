/*
 * Runs the provider over the real stores, with a mocked device link and a mocked alert. The tests
 * act through the hook that screens use, then compare its state with what is stored. Logging out
 * takes two steps, because the provider first asks: reset shows the alert, and the test presses
 * its button.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import { Provider } from 'jotai';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  getLedgerSelected,
  getLedgerWallets,
  type LedgerWallet,
  setLedgerWallets,
} from '@/core/appState/ledgerRecords';
import { setWalletsSettings } from '@/core/preferences/walletSettings';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence, storage } from '@/core/stores/storage';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { type CleanUps, setCleanUps } from '@/security/removal/forgetWallet';
import { Address } from '@/ton/address';
import { showAlert } from '@/ui/feedback/showAlert';
import { LedgerTransportProvider } from './LedgerTransportProvider';

vi.mock('@/ui/feedback/showAlert', () => ({ showAlert: vi.fn() }));

/**
 * The key consists of 32 bytes equal to the number, and is also the hash of the address, so that
 * each number gives an address of its own.
 */
function account(acc: number, testOnly = false) {
  const publicKey = new Uint8Array(32).fill(acc);
  return { acc, publicKey, address: new Address(0, publicKey).toString({ testOnly, bounceable: false }) };
}
const [first, second, ofTestnet] = [account(0), account(1), account(2, true)];

const wrapper = ({ children }: { children: ReactNode }) => (
  <Provider store={rootStore()}>
    <LedgerTransportProvider>{children}</LedgerTransportProvider>
  </Provider>
);

/**
 * Mounts the provider and connects a Bluetooth device. The transport is returned so that a test
 * can see whether it was closed.
 */
function open() {
  const { result, unmount } = renderHook(useLedgerTransport, { wrapper });
  const transport = { productName: '', exchange: vi.fn(), onDrop: () => () => {}, close: vi.fn() };
  act(() => result.current.setLedgerConnection({ type: 'ble', transport, device: { id: 'nano', name: 'Nano' } }));
  return { result, unmount, transport };
}

const cleanUp = vi.fn<CleanUps[string]>();

// The store is renewed after the records are written, so that it starts from them and keeps
// nothing of the test before.
beforeEach(() => {
  setCleanUps({ cleanUp });
  storage.clearAll();
  sharedStoragePersistence.clearAll();
  setLedgerWallets([ofTestnet, first]);
  renewRootStore();
});
afterEach(cleanup);

test("accounts leave one by one, the device with the network's last, and the other network's stay", () => {
  const { result, transport } = open();
  // Reads result.current at each call, since reset asks about the account that was selected at
  // that render. The button at index 1 is the one that logs out.
  const logOut = () => {
    result.current.reset({ isLogout: true });
    const [title, , buttons] = vi.mocked(showAlert).mock.lastCall!;
    act(() => buttons![1]!.onPress!());
    return title;
  };

  // Choosing the same account twice must list it once.
  act(() => [second, second].forEach(result.current.setAddr));
  expect(result.current).toMatchObject({ wallets: [first, second], addr: second, ledgerName: 'Ledger 2' });
  expect(getLedgerSelected()).toBe(second.address);
  act(() => setWalletsSettings({ [`${Address.parse(second.address)}`]: { name: 'Savings', avatar: 1, color: 1 } }));
  expect(logOut()).toBe('Are you sure you want to Log Out of Savings?');
  expect(result.current).toMatchObject({ wallets: [first], addr: undefined });
  // The first account is still listed, so the link stays open.
  expect([getLedgerSelected(), transport.close.mock.calls]).toEqual([undefined, []]);
  expect(cleanUp.mock.calls).toMatchObject([[{ isLedger: true, names: expect.arrayContaining([second.address]) }]]);

  act(() => result.current.setAddr(first));
  logOut();
  // With the network's last account gone the connection ends too, while the testnet account stays
  // stored.
  expect([getLedgerWallets(), result.current.tonTransport]).toEqual([[ofTestnet], undefined]);
});

test('an account keeps its number, also on a phone that an earlier version has filled, and no later one gets it', () => {
  // Writes the accounts straight to storage, without choosing them through the provider.
  setLedgerWallets([ofTestnet, first, second]);
  renewRootStore();
  const { result, unmount } = open();
  const select = (wallet: LedgerWallet) => {
    act(() => result.current.setAddr(wallet));
    return result.current.ledgerName;
  };
  expect([first, second].map(select)).toEqual(['Ledger 1', 'Ledger 2']);
  select(first);
  result.current.reset({ isLogout: true });
  act(() => vi.mocked(showAlert).mock.lastCall![2]![1]!.onPress!());
  // The first account was Ledger 1. After it is forgotten and added again it gets 3, not its old
  // number, and the second keeps 2.
  expect([second, first].map(select)).toEqual(['Ledger 2', 'Ledger 3']);

  unmount();
  // A new store has to read the number from storage, which shows that it wasn't just kept in
  // memory.
  renewRootStore();
  expect(open().result.current.ledgerName).toBe('Ledger 3');
});

test('a reset keeps the accounts', () => {
  const { result } = open();
  act(() => result.current.setAddr(first));
  act(() => result.current.reset());
  // Without isLogout no question is asked: the connection goes and the selection stays.
  expect([result.current.addr, result.current.ledgerConnection]).toEqual([first, undefined]);
});

test('the link is closed with the tree', () => {
  const { unmount, transport } = open();
  unmount();
  expect(transport.close).toHaveBeenCalled();
});
