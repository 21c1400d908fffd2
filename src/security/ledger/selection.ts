import { atom } from 'jotai';
import { getAppState } from '@/core/appState/appState';
import { leavingWallet } from '@/core/appState/leavingWallet';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import type { LedgerWallet } from '@/core/appState/ledgerRecords';
import { ledgerWalletsAtom } from '@/core/appState/ledgerWallets';
import { clearWebViewLocalStorage } from '@/core/lifecycle/cardPage';
import { parseAddress } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { cleanUpAfter } from '../removal/forgetWallet';

/** Puts an account in use, and keeps it when it is new. */
export const selectLedgerAccount = atom(null, (get, set, account: LedgerWallet) => {
  const stored = get(ledgerWalletsAtom);
  if (!stored.some(({ address }) => address === account.address)) set(ledgerWalletsAtom, [...stored, account]);
  clearWebViewLocalStorage();
  set(ledgerAddressAtom, account.address);
});

/** Takes accounts off the phone, with all that is kept of them but their hidden tokens. None is in use afterwards. */
export const forgetLedgerAccounts = atom(null, (get, set, accounts: readonly LedgerWallet[]) => {
  const rest = get(ledgerWalletsAtom).filter((wallet) => !accounts.some(({ address }) => address === wallet.address));
  set(ledgerWalletsAtom, rest);
  set(ledgerAddressAtom, null);
  clearWebViewLocalStorage();
  for (const { address: addressString, publicKey } of accounts) {
    const address = parseAddress(addressString);
    if (!address) continue;
    const account = { address, addressString, publicKey, version: WalletVersions.v4R2 };
    // Its screens are empty as soon as no account is in use.
    cleanUpAfter(leavingWallet(account, getAppState().addresses, true), Promise.resolve());
  }
});
