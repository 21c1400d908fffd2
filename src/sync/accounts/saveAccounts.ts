/*
 * Brings one new account state to setAppState and to the atoms, and clears what hung on the old
 * one. The list and the selection are settled first, and the later steps work from that result.
 * Components reach it through the hook at the end, and a change of network sets the same atom.
 */
import { atom, useSetAtom } from 'jotai';
import { type AppState, setAppState } from '@/core/appState/appState';
import { appStateAtom } from '@/core/appState/appStateAtom';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import { walletNumbersAtom } from '@/core/appState/walletNumbers';
import { clearWebViewLocalStorage } from '@/core/lifecycle/cardPage';
import { storage } from '@/core/stores/storage';
import { onAccountTouched } from '../blocks/touchAccounts';
import { deleteEditsOfOthers } from '../shared/waitingEdits';

/**
 * Saves a changed account list or selection, for a network. Of accounts with one address the first stays. The app works
 * on a software wallet afterwards.
 */
export const saveAccounts = atom(null, (get, set, { addresses, selected }: AppState, isTestnet: boolean) => {
  const unique = addresses.filter(
    ({ address }, index) => addresses.findIndex((other) => other.address.equals(address)) === index,
  );
  const account = unique[selected];
  // -1 stands for no account. Index 5 in a list of two falls back to 0, and an empty list gives
  // -1.
  const state: AppState = { addresses: unique, selected: account ? selected : unique.length > 0 ? 0 : -1 };

  // Read before appStateAtom is set below, or walletNumbersAtom would get the new list twice.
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
