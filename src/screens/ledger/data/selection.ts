/*
 * Changes which hardware accounts the app keeps and which one is in use. Both writes keep the
 * wallet list, the selected record and the address atom in step, and clear the web view's local
 * storage so that one account's page data doesn't reach the next.
 */
import { atom } from 'jotai';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import { clearLedgerSelected, type LedgerWallet, setLedgerSelected } from '@/core/appState/ledgerRecords';
import { ledgerWalletsAtom } from '@/core/appState/ledgerWallets';
import { clearWebViewLocalStorage } from '@/core/lifecycle/cardPage';
import { networkAtom } from '@/core/network';
import { walletsSettingsAtom } from '@/core/preferences/walletSettings';
import { parseAddress } from '@/ton/address';
import { forgetNuvelaTokens } from '../../card/data/nuvelaToken';
import { forgetMarks } from '../../swap/exchange/data/marks';
import { forgetConnectedApps, without } from '../../tonconnect/data/stores';

/** Puts an account in use, and keeps it when it is new. */
export const selectLedgerAccount = atom(null, (get, set, account: LedgerWallet) => {
  // Addresses are compared as text, so an account must come in the form in which it is stored, or
  // it is added a second time.
  const stored = get(ledgerWalletsAtom);
  if (!stored.some(({ address }) => address === account.address)) set(ledgerWalletsAtom, [...stored, account]);
  setLedgerSelected(account.address);
  clearWebViewLocalStorage();
  set(ledgerAddressAtom, account.address);
});

/** Takes accounts off the phone, with their names, their connected apps and their card tokens. None is in use afterwards. */
export const forgetLedgerAccounts = atom(null, (get, set, accounts: readonly LedgerWallet[]) => {
  const texts = accounts.map(({ address }) => address);
  // Gives the addresses as one network writes them. A text that can't be parsed adds no key.
  const keysOn = (testOnly: boolean) => texts.flatMap((text) => parseAddress(text)?.toString({ testOnly }) ?? []);
  const keys = keysOn(get(networkAtom).isTestnet);

  const rest = get(ledgerWalletsAtom).filter(({ address }) => !texts.includes(address));
  set(ledgerWalletsAtom, rest);
  set(ledgerAddressAtom, null);
  clearLedgerSelected();
  set(walletsSettingsAtom, (settings) => without(settings, keys));
  forgetConnectedApps(keys);
  // Tokens go for both networks, the other records only for the one in use: two accounts make two
  // keys there and four here.
  forgetNuvelaTokens([false, true].flatMap(keysOn));
  forgetMarks(keys);
  clearWebViewLocalStorage();
});
