import { atom } from 'jotai';
import { atomWithLazy } from 'jotai/utils';
import { Address, parseFriendlyAddress } from '@/ton/address';
import { networkAtom } from '../network';
import { ledgerAddressAtom } from './ledgerAddressAtom';
import { getLedgerWallets, type LedgerWallet, setLedgerWallets } from './ledgerRecords';
import { numbersAtom, numberWallets, renumber } from './numberWallets';

const stored = atomWithLazy<readonly LedgerWallet[]>(getLedgerWallets);

const ofNetwork = (wallets: readonly LedgerWallet[], isTestnet: boolean) =>
  wallets.filter(({ address }) => parseFriendlyAddress(address)?.isTestOnly === isTestnet);
const addressesOf = (wallets: readonly LedgerWallet[]) => wallets.map(({ address }) => address);

/** Each network counts from 1. */
const networks = [
  { isTestnet: false, numbers: numbersAtom('ledgerNumbers') },
  { isTestnet: true, numbers: numbersAtom('ledgerTestnetNumbers') },
];

/** The hardware-wallet accounts of both networks, in the order in which they were added. */
export const ledgerWalletsAtom = atom(
  (get) => get(stored),
  (get, set, wallets: readonly LedgerWallet[]) => {
    setLedgerWallets(wallets);
    for (const { isTestnet, numbers } of networks) {
      const listed = (all: readonly LedgerWallet[]) => addressesOf(ofNetwork(all, isTestnet));
      set(numbers, renumber(get(numbers), listed(get(stored)), listed(wallets)));
    }
    set(stored, wallets);
  },
);

/** Those of the current network: on the other one a device has other keys. */
export const listedLedgerWalletsAtom = atom((get): readonly LedgerWallet[] =>
  ofNetwork(get(stored), get(networkAtom).isTestnet),
);

/** The number in the name that each of those has by itself, by raw address. */
export const ledgerNumbersAtom = atom((get): ReadonlyMap<string, number> => {
  const { numbers } = networks.find(({ isTestnet }) => isTestnet === get(networkAtom).isTestnet)!;
  const { given } = numberWallets(get(numbers), addressesOf(get(listedLedgerWalletsAtom)));
  return new Map(Object.entries(given).map(([address, number]) => [Address.parse(address).toRawString(), number]));
});

/** The hardware-wallet account in use. */
export const ledgerAccountAtom = atom((get): LedgerWallet | undefined => {
  const address = get(ledgerAddressAtom);
  return get(listedLedgerWalletsAtom).find((wallet) => wallet.address === address);
});
