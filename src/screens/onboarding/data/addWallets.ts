import { getAppState, type WalletAccount } from '@/core/appState/appState';
import { markAddressSecured } from '@/core/appState/backupMarks';
import { rootStore } from '@/core/stores/rootStore';
import { saveAccounts } from '@/sync/accounts/saveAccounts';

/**
 * Adds accounts whose phrase the user has just seen or typed: one after another, each to what is stored by then. The last
 * is selected, also if the device had it already. Answers those that it didn't have yet.
 */
export function addWallets(accounts: readonly WalletAccount[], isTestnet: boolean): WalletAccount[] {
  const added: WalletAccount[] = [];
  for (const account of accounts) {
    const { addresses } = getAppState();
    const all = [...addresses, account];
    const selected = all.findIndex(({ address }) => address.equals(account.address));
    rootStore().set(saveAccounts, { addresses: all, selected }, isTestnet);
    markAddressSecured(account.address);
    if (!has(addresses, account)) added.push(account);
  }
  return added;
}

/** Takes back what `addWallets` answered, and nothing else. */
export function removeWallets(added: readonly WalletAccount[], isTestnet: boolean): void {
  const addresses = getAppState().addresses.filter((account) => !has(added, account));
  rootStore().set(saveAccounts, { addresses, selected: addresses.length - 1 }, isTestnet);
}

const has = (accounts: readonly WalletAccount[], { address }: WalletAccount) =>
  accounts.some((account) => account.address.equals(address));
