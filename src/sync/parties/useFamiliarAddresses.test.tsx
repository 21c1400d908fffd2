import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { setAppState } from '@/core/appState/appState';
import { setLedgerWallets } from '@/core/appState/ledgerRecords';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { madeUpAddress } from '@/testing/madeUpHistory';
import type { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { rememberPaid } from './paidAddresses';
import { useFamiliarAddresses } from './useFamiliarAddresses';

const [own, ledger, contact, paid] = [1, 2, 3, 4].map(madeUpAddress) as [Address, Address, Address, Address];
vi.mock('./useContacts', () => ({ useContacts: () => ({ [contact.toString({ bounceable: false })]: {} }) }));

test('the user knows all wallets of the device, the contacts, and whom it has paid', () => {
  const key = new Uint8Array(64);
  const keys = { publicKey: own.hash, secretKeyEnc: key, utilityKey: key, version: WalletVersions.v4R2 };
  setAppState({ addresses: [{ address: own, addressString: `${own}`, ...keys }], selected: 0 }, false);
  setLedgerWallets([{ acc: 0, address: `${ledger}`, publicKey: ledger.hash }]);
  rememberPaid([`${paid}`]);
  const { result } = renderHook(useFamiliarAddresses);
  const all = [own, ledger, contact, paid].map(String);
  expect([...result.current].sort()).toEqual([...all, solanaAddressFromPublicKey(own.hash)].sort());
});
