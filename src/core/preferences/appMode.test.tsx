/*
 * Runs `useAppMode` on top of storage and checks both the mode it returns and the record it leaves
 * there. Each render gets a jotai `Provider` of its own, so no atom value passes from one hook to
 * the next except through storage. Both stores are emptied before each test, since the network
 * flag lies in one and the modes in the other.
 */
import { act, renderHook } from '@testing-library/react';
import { Provider } from 'jotai';
import { beforeEach, expect, test } from 'vitest';
import { Address } from '@/ton/address';
import { sharedStoragePersistence, storage } from '../stores/storage';
import { useAppMode } from './appMode';

const wallet = new Address(0, new Uint8Array(32).fill(1));
const stored = () => JSON.parse(sharedStoragePersistence.getString('walletsAppModes') ?? 'null');
const modeOf = (address?: Address | string, options?: { isLedger: boolean }) =>
  renderHook(() => useAppMode(address, options), { wrapper: Provider }).result;

beforeEach(() => {
  storage.clearAll();
  sharedStoragePersistence.clearAll();
});

test('each wallet keeps its own mode, on each network', () => {
  const mode = modeOf(wallet);
  expect(mode.current[0]).toBe(true);
  act(() => mode.current[1](false));
  expect(mode.current[0]).toBe(false);
  expect(stored()).toEqual({ [wallet.toString()]: 'cards' });

  expect(modeOf(new Address(0, new Uint8Array(32))).current[0]).toBe(true);
  // The same wallet has another friendly address on testnet, so the 'cards' saved under the
  // mainnet one isn't found.
  storage.set('isTestnet', true);
  expect(modeOf(wallet).current[0]).toBe(true);
});

test.each([
  ['no JSON', '{', true],
  ['a list', '["cards"]', true],
  ['a mode that is no text', JSON.stringify({ [`${wallet}`]: 1 }), true],
  ['an empty mode', JSON.stringify({ [`${wallet}`]: '' }), true],
  ['an unknown mode', JSON.stringify({ [`${wallet}`]: 'space' }), false],
])('reads %s', (_, text, isWallet) => {
  sharedStoragePersistence.set('walletsAppModes', text);
  expect(modeOf(wallet).current[0]).toBe(isWallet);
});

test('without a wallet there is nothing to write', () => {
  // Neither case yields a key: the Ledger one ignores the given wallet and finds no hardware
  // account.
  for (const mode of [modeOf(), modeOf(wallet, { isLedger: true })]) {
    act(() => mode.current[1](false));
    expect(mode.current[0]).toBe(true);
  }
  expect(stored()).toBeNull();
});
