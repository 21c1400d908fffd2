import { atom, useAtomValue } from 'jotai';
import { atomWithLazy } from 'jotai/utils';
import { networkAtom } from '../network';
import { getAppState, type WalletAccount } from './appState';

/** The accounts for screens. Change them through `saveAccounts`. */
export const appStateAtom = atomWithLazy(getAppState);

/** The selected account, its address text in the current network's form; null when there is none. */
export const selectedAccountSelector = atom((get): WalletAccount | null => {
  const { addresses, selected } = get(appStateAtom);
  const account = addresses[selected];
  if (!account) return null;
  return { ...account, addressString: account.address.toString({ testOnly: get(networkAtom).isTestnet }) };
});

export const useAppState = () => useAtomValue(appStateAtom);

export const useSelectedAccount = () => useAtomValue(selectedAccountSelector);
