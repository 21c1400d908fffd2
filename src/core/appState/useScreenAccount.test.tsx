/*
 * Renders screens under `ScreenAccountProvider` while the wallet in use changes, and compares what
 * they are told. The selection goes through `ledgerAddressAtom`, which is also persisted, so a new
 * jotai store stands for a restarted app. Both hooks are asked in each part and must agree.
 */
import { act, render } from '@testing-library/react';
import { createStore, Provider } from 'jotai';
import { beforeEach, expect, test } from 'vitest';
import { rememberedWallets } from '@/testing/rememberedWallets';
import { Address } from '@/ton/address';
import { storage } from '../stores/storage';
import { useCurrentAddress } from './currentAddress';
import { ledgerAddressAtom } from './ledgerAddressAtom';
import { setLedgerWallets } from './ledgerRecords';
import { accountInUseAtom, ScreenAccountProvider, useScreenAccount } from './useScreenAccount';

const addressOf = (fill: number) => new Address(0, new Uint8Array(32).fill(fill));
const software = `${addressOf(7)}`;
/**
 * Stored in the non-bounceable form, while screens are expected to show the default form of the
 * same address.
 */
const hardware = addressOf(1).toString({ bounceable: false });
const ofTestnet = addressOf(3).toString({ testOnly: true });

beforeEach(() => {
  storage.clearAll();
  for (const [key, value] of Object.entries(rememberedWallets([software]))) storage.set(key, value);
  const addresses = [hardware, ofTestnet, 'unreadable'];
  setLedgerWallets(addresses.map((address, acc) => ({ acc, address, publicKey: new Uint8Array(32).fill(acc) })));
});

/** Asks both questions. */
function Part() {
  const account = useScreenAccount();
  expect(useCurrentAddress().tonAddressString).toBe(account?.addressString);
  return <i>{account?.addressString}</i>;
}

/** What a screen that opens now is told. With each look it draws a further part. */
function openScreen(store: ReturnType<typeof createStore>) {
  const screen = (parts: number) => (
    <Provider store={store}>
      <ScreenAccountProvider>
        {Array.from({ length: parts }, (_, index) => (
          <Part key={String(index)} />
        ))}
      </ScreenAccountProvider>
    </Provider>
  );
  const { container, rerender } = render(screen(1));
  return () => {
    // The added part mounts only now, after any change of selection, and must still be told the
    // same as those that were there before.
    rerender(screen(container.childElementCount + 1));
    const [first, ...others] = Array.from(container.children, ({ textContent }) => textContent);
    for (const other of others) expect(other).toBe(first);
    // A screen without an account draws empty text, which is reported as undefined.
    return first || undefined;
  };
}

test('a screen keeps to the kind of wallet that it was opened for', () => {
  const store = createStore();
  const select = (address: string | null) => act(() => store.set(ledgerAddressAtom, address));
  const ofSoftware = openScreen(store);
  expect(ofSoftware()).toBe(software);

  select(hardware);
  const ofHardware = openScreen(store);
  // The open screen stays with the software wallet; only the one opened after the selection gets
  // the hardware wallet.
  expect([ofSoftware(), ofHardware()]).toEqual([software, `${addressOf(1)}`]);
  expect(openScreen(createStore())()).toBe(`${addressOf(1)}`);

  select(null);
  // The hardware screen is left without an account rather than switched to the software wallet,
  // which would change whose data it shows.
  expect([ofSoftware(), ofHardware()]).toEqual([software, undefined]);
  expect(store.get(accountInUseAtom)?.addressString).toBe(software);
  expect(openScreen(createStore())()).toBe(software);
});

test('only a listed account of the current network can be in use', () => {
  // In turn: listed but of the other network, listed but not an address, and a good address that
  // isn't listed. None falls back to the software wallet.
  for (const address of [ofTestnet, 'unreadable', `${addressOf(9)}`]) {
    const store = createStore();
    store.set(ledgerAddressAtom, address);
    expect(openScreen(store)()).toBeUndefined();
    expect(store.get(accountInUseAtom)).toBeNull();
  }
});
