import { atom, useAtomValue, useStore } from 'jotai';
import { createContext, type ReactNode, use, useState } from 'react';
import { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { networkAtom } from '../network';
import { selectedAccountSelector } from './appStateAtom';
import { ledgerAddressAtom } from './ledgerAddressAtom';
import { ledgerAccountAtom } from './ledgerWallets';
import { solanaAddressFromPublicKey } from './solanaAddress';

/** What a software wallet and an account of a hardware wallet have in common. */
export interface ScreenAccount {
  address: Address;
  /** In the current network's friendly form, as queries and stores are keyed. */
  addressString: string;
  /** A hardware wallet has none. */
  solanaAddress?: string;
  publicKey: Uint8Array;
  version: WalletVersions;
  isLedger: boolean;
}

const softwareAtom = atom((get): ScreenAccount | null => {
  const account = get(selectedAccountSelector);
  if (!account) return null;
  const { address, addressString, publicKey, version } = account;
  const solanaAddress = solanaAddressFromPublicKey(publicKey);
  return { address, addressString, solanaAddress, publicKey, version, isLedger: false };
});

const hardwareAtom = atom((get): ScreenAccount | null => {
  const account = get(ledgerAccountAtom);
  if (!account) return null;
  const address = Address.parse(account.address);
  const addressString = address.toString({ testOnly: get(networkAtom).isTestnet });
  return { address, addressString, publicKey: account.publicKey, version: WalletVersions.v4R2, isLedger: true };
});

/** The wallet in use at this moment, for what outlasts all screens. */
export const accountInUseAtom = atom((get) => get(get(ledgerAddressAtom) === null ? softwareAtom : hardwareAtom));

/** For what is told its kind by a parameter. One kind never stands in for the other. */
export const useAccountOfKind = (isLedger: boolean | undefined): ScreenAccount | null =>
  useAtomValue(isLedger ? hardwareAtom : softwareAtom);

const IsForLedger = createContext<boolean | undefined>(undefined);

/** Stands around each screen: what it draws later has the same answer as what it drew first. */
export function ScreenAccountProvider({ children }: { children: ReactNode }) {
  const store = useStore();
  const [isLedger] = useState(() => store.get(ledgerAddressAtom) !== null);
  return <IsForLedger value={isLedger}>{children}</IsForLedger>;
}

/**
 * The wallet that a screen works for: the one in use. A screen that opened for a hardware wallet never goes over to a
 * software wallet, nor the other way round. What stands outside all screens follows the wallet in use.
 */
export function useScreenAccount(): ScreenAccount | null {
  const isLedger = use(IsForLedger);
  return useAtomValue(isLedger === undefined ? accountInUseAtom : isLedger ? hardwareAtom : softwareAtom);
}
