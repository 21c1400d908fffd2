/*
 * Checks that hidden jettons are kept apart by hardware-wallet account, and that a mark made with
 * no account selected leaves the storage untouched. The hook and the atom's setter are rendered
 * under one Provider, so selecting an account changes what the hook sees.
 */
import { act, renderHook } from '@testing-library/react';
import { Provider, useSetAtom } from 'jotai';
import { expect, test } from 'vitest';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import { setLedgerWallets } from '@/core/appState/ledgerRecords';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { Address } from '@/ton/address';
import { useLedgerHiddenJettons } from './ledgerHiddenJettons';

const addressOf = (fill: number) => new Address(0, new Uint8Array(32).fill(fill));

test('each account hides its own tokens, and without one nothing is written', () => {
  // The first address is written in its non-bounceable form on purpose: the last expectation finds
  // its marks under the default form, so the key doesn't depend on how the address was selected.
  const [first, second] = [addressOf(1).toString({ bounceable: false }), `${addressOf(2)}`];
  setLedgerWallets([first, second].map((address, acc) => ({ acc, address, publicKey: new Uint8Array(32) })));
  sharedStoragePersistence.set('ledgerHiddenJettonsKey', 'null');
  const { result } = renderHook(() => ({ select: useSetAtom(ledgerAddressAtom), hidden: useLedgerHiddenJettons() }), {
    wrapper: Provider,
  });
  const select = (address: string) => act(() => result.current.select(address));
  // Reads result.current at the time of the call. A mark function kept from before a select would
  // still hold the earlier account's key.
  const mark = (jetton: string, isHidden: boolean) => act(() => result.current.hidden[1](jetton, isHidden));
  const stored = () => JSON.parse(sharedStoragePersistence.getString('ledgerHiddenJettonsKey') ?? 'null');
  mark('J', true);
  expect(stored()).toBeNull();

  select(first);
  mark('J', true);
  select(second);
  expect(result.current.hidden[0]).toEqual({});
  mark('J', false);
  // Showing a jetton stores false and doesn't remove the entry, and the first account's mark
  // survives the second's.
  expect(stored()).toEqual({ [`${addressOf(1)}`]: { J: true }, [second]: { J: false } });
});
