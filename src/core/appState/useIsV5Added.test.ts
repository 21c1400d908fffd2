/*
 * Checks `isV5Added` on plain account lists, without rendering. Accounts get real derived
 * addresses, since the function compares addresses and not the `version` field.
 */
import { expect, test } from 'vitest';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import type { AppState, WalletAccount } from './appState';
import { isV5Added } from './useIsV5Added';

const account = (fill: number, version: WalletVersions) => {
  const publicKey = new Uint8Array(32).fill(fill);
  return { publicKey, version, address: contractFromPublicKey(publicKey, version).address } as WalletAccount;
};
/**
 * The first two share a key and differ in contract; the third has the right contract but another
 * key, so it must not count.
 */
const [old, sibling, stranger] = [
  account(1, WalletVersions.v4R2),
  account(1, WalletVersions.v5R1),
  account(2, WalletVersions.v5R1),
];

test.each<[AppState['addresses'], expected: boolean]>([
  [[], false],
  [[old, stranger], false],
  [[old, stranger, sibling], true],
  [[sibling], true],
])('the newest contract of the selected key: %#', (addresses, expected) => {
  expect(isV5Added({ addresses, selected: addresses.length > 0 ? 0 : -1 }, false)).toBe(expected);
});

test('a wallet of one network is none of the other', () => {
  // The address was derived without naming a network; the testnet one differs.
  expect(isV5Added({ addresses: [sibling], selected: 0 }, true)).toBe(false);
});
