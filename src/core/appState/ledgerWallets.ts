import { atom } from 'jotai';
import { atomWithLazy } from 'jotai/utils';
import { parseFriendlyAddress } from '@/ton/address';
import { networkAtom } from '../network';
import { ledgerAddressAtom } from './ledgerAddressAtom';
import { getLedgerWallets, type LedgerWallet, setLedgerWallets } from './ledgerRecords';

const stored = atomWithLazy<readonly LedgerWallet[]>(getLedgerWallets);

/** The hardware-wallet accounts of both networks, in the order in which they were added. */
export const ledgerWalletsAtom = atom(
  (get) => get(stored),
  (_get, set, wallets: readonly LedgerWallet[]) => {
    setLedgerWallets(wallets);
    set(stored, wallets);
  },
);

/** Those of the current network: on the other one a device has other keys. */
export const listedLedgerWalletsAtom = atom((get): readonly LedgerWallet[] => {
  const { isTestnet } = get(networkAtom);
  return get(stored).filter(({ address }) => parseFriendlyAddress(address)?.isTestOnly === isTestnet);
});

/** The hardware-wallet account in use. */
export const ledgerAccountAtom = atom((get): LedgerWallet | undefined => {
  const address = get(ledgerAddressAtom);
  return get(listedLedgerWalletsAtom).find((wallet) => wallet.address === address);
});
