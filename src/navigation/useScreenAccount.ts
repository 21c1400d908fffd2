import { atom, useAtomValue } from 'jotai';
import { selectedAccountSelector } from '@/core/appState/appStateAtom';
import { ledgerAccountAtom } from '@/core/appState/ledgerWallets';
import { networkAtom } from '@/core/network';
import { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { useIsLedgerRoute } from './useIsLedgerRoute';

/** What a software wallet and an account of a hardware wallet have in common. */
export interface ScreenAccount {
  address: Address;
  /** In the current network's friendly form, as queries and stores are keyed. */
  addressString: string;
  publicKey: Uint8Array;
  version: WalletVersions;
  isLedger: boolean;
}

const softwareAtom = atom((get): ScreenAccount | null => {
  const account = get(selectedAccountSelector);
  if (!account) return null;
  const { address, addressString, publicKey, version } = account;
  return { address, addressString, publicKey, version, isLedger: false };
});

const hardwareAtom = atom((get): ScreenAccount | null => {
  const account = get(ledgerAccountAtom);
  if (!account) return null;
  const address = Address.parse(account.address);
  const addressString = address.toString({ testOnly: get(networkAtom).isTestnet });
  return { address, addressString, publicKey: account.publicKey, version: WalletVersions.v4R2, isLedger: true };
});

/** For what is told its kind by a parameter, not by its route. One kind never stands in for the other. */
export const useAccountOfKind = (isLedger: boolean | undefined): ScreenAccount | null =>
  useAtomValue(isLedger ? hardwareAtom : softwareAtom);

/** The account that the screen works for, by its route. */
export const useScreenAccount = (): ScreenAccount | null => useAccountOfKind(useIsLedgerRoute());
