/*
 * Checks which hardware wallet account a screen gets for a selected address, and under which key
 * each account's hidden tokens are stored. One rendered hook holds the address setter, the account
 * and the hidden tokens under one jotai Provider, so a selection reaches both readers. Storage
 * outlives a test, so it is emptied and the wallet list written again before each one.
 */
import { act, renderHook } from '@testing-library/react';
import { Provider, useSetAtom } from 'jotai';
import { beforeEach, expect, test } from 'vitest';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import { setLedgerWallets } from '@/core/appState/ledgerRecords';
import { sharedStoragePersistence, storage } from '@/core/stores/storage';
import { useLedgerHiddenJettons } from '@/screens/products/data/ledgerHiddenJettons';
import { Address } from '@/ton/address';
import { useAccountOfKind } from './useScreenAccount';

const addressOf = (fill: number) => new Address(0, new Uint8Array(32).fill(fill));
/**
 * The listed addresses differ in form on purpose: this one is non-bounceable, the next has the
 * default form, the third is marked for testnet.
 */
const first = addressOf(1).toString({ bounceable: false });
const second = addressOf(2).toString();
const ofTestnet = addressOf(3).toString({ testOnly: true });
/**
 * A missing key and a stored 'null' both read as null.
 */
const storedHidden = () => JSON.parse(sharedStoragePersistence.getString('ledgerHiddenJettonsKey') ?? 'null');

function open() {
  const { result } = renderHook(
    () => ({
      select: useSetAtom(ledgerAddressAtom),
      account: useAccountOfKind(true),
      hidden: useLedgerHiddenJettons(),
    }),
    { wrapper: Provider },
  );
  return { result, select: (address: string) => act(() => result.current.select(address)) };
}

beforeEach(() => {
  storage.clearAll();
  sharedStoragePersistence.clearAll();
  const addresses = [first, second, ofTestnet, 'unreadable'];
  setLedgerWallets(addresses.map((address, acc) => ({ acc, address, publicKey: new Uint8Array(32).fill(acc) })));
});

test('only a listed account of the current network can be in use', () => {
  const { result, select } = open();
  // The last address is well formed but not in the list.
  for (const address of [ofTestnet, 'unreadable', `${addressOf(9)}`]) {
    select(address);
    expect(result.current.account).toBeNull();
  }
  select(first);
  // Selected in the non-bounceable form, yet reported in the default one.
  expect(result.current.account).toMatchObject({ addressString: `${addressOf(1)}`, isLedger: true });
});

test('each account hides its own tokens, and without one nothing is written', () => {
  sharedStoragePersistence.set('ledgerHiddenJettonsKey', 'null');
  const { result, select } = open();
  const mark = (jetton: string, isHidden: boolean) => act(() => result.current.hidden[1](jetton, isHidden));
  mark('J', true);
  expect(storedHidden()).toBeNull();

  select(first);
  mark('J', true);
  select(second);
  expect(result.current.hidden[0]).toEqual({});
  mark('J', false);
  // Showing a token stores false instead of dropping the entry. `second` already has the default
  // form, so it serves as the key unchanged.
  expect(storedHidden()).toEqual({ [`${addressOf(1)}`]: { J: true }, [second]: { J: false } });
});
