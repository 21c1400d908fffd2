/*
 * Gives each source of familiar addresses one address of its own and expects the hook to return
 * exactly these. Wallets, card accounts and payments go through the real stores and the query
 * cache, while contacts and well-known parties are mocked.
 */
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { setAppState } from '@/core/appState/appState';
import { setLedgerWallets } from '@/core/appState/ledgerRecords';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { madeUpCardAccount } from '@/testing/madeUpCardAccount';
import { madeUpAddress } from '@/testing/madeUpHistory';
import type { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { rememberPaid } from './paidAddresses';
import { useFamiliarAddresses } from './useFamiliarAddresses';

const all = [1, 2, 3, 4, 5, 6].map(madeUpAddress);
const [own, ledger, card, contact, paid, exchange] = all as [Address, Address, Address, Address, Address, Address];
// Mocks are hoisted above the constants, so `contact` and `exchange` may only be read inside the
// inner functions, which run at render. The contact is keyed in its non-bounceable form, yet has
// to come out bounceable.
vi.mock('./useContacts', () => ({ useContacts: () => ({ [contact.toString({ bounceable: false })]: {} }) }));
vi.mock('./knownWallets', () => ({ useKnownWallets: () => new Map([[`${exchange}`, {}]]) }));

test('the user knows all wallets and card accounts of the device, contacts, well-known parties, and whom it has paid', () => {
  const key = new Uint8Array(64);
  const keys = { publicKey: own.hash, secretKeyEnc: key, utilityKey: key, version: WalletVersions.v4R2 };
  setAppState({ addresses: [{ address: own, addressString: `${own}`, ...keys }], selected: 0 }, false);
  setLedgerWallets([{ acc: 0, address: `${ledger}`, publicKey: ledger.hash }]);
  queryClient.setQueryData(queries.nuvela(`${own}`).cards('public'), {
    accounts: [madeUpCardAccount({ address: `${card}` })],
  });
  // The app's own wallet counts twice, on TON and under the Solana address of its public key, so
  // six addresses give seven keys. The Ledger wallet adds only its TON address.
  const ownOnSolana = solanaAddressFromPublicKey(own.hash);
  rememberPaid([`${paid}`]);
  const { result } = renderHook(useFamiliarAddresses);
  // Sorted on both sides, as the order of the keys does not matter here.
  expect([...result.current.keys()].sort()).toEqual([...all.map(String), ownOnSolana].sort());
});
