import { atom, useSetAtom } from 'jotai';
import { onAccountTouched } from '@/sync/blocks/touchAccounts';
import { clearWebViewLocalStorage } from '../lifecycle/cardPage';
import { storage } from '../stores/storage';
import { deleteEditsOfOthers } from '../synced/waitingEdits';
import { type AppState, setAppState } from './appState';
import { appStateAtom } from './appStateAtom';
import { ledgerAddressAtom } from './ledgerAddressAtom';
import { walletNumbersAtom } from './walletNumbers';

/**
 * Saves a changed account list or selection, for a network. Of accounts with one address the first stays. The app works
 * on a software wallet afterwards.
 */
export const saveAccounts = atom(null, (get, set, { addresses, selected }: AppState, isTestnet: boolean) => {
  const unique = addresses.filter(
    ({ address }, index) => addresses.findIndex((other) => other.address.equals(address)) === index,
  );
  const account = unique[selected];
  const state: AppState = { addresses: unique, selected: account ? selected : unique.length > 0 ? 0 : -1 };

  const before = get(appStateAtom).addresses;
  setAppState(state, isTestnet);
  set(walletNumbersAtom, before, unique);
  deleteEditsOfOthers(storage, unique);
  set(ledgerAddressAtom, null);
  clearWebViewLocalStorage();
  if (account) onAccountTouched(account.address, { isTestnet });
  set(appStateAtom, state);
});

export const useSetAppState = () => useSetAtom(saveAccounts);
