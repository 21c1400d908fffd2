import { getAppState, type WalletAccount } from '@/core/appState/appState';
import { markAddressSecured } from '@/core/appState/backupMarks';
import type { Network } from '@/core/network';
import { rootStore } from '@/core/stores/rootStore';
import { saveAccounts } from '@/sync/accounts/saveAccounts';
import { queryClient } from '@/sync/cache/queryClient';
import { accountLiteQuery } from '@/sync/chain/accountLite';
import { filterHint, getHintFull } from '@/sync/jettons/hintFilter';
import { hintsFullQuery } from '@/sync/jettons/hints';
import { toNano } from '@/ton/coins';
import { WalletVersions } from '@/ton/wallets/versions';

/**
 * Adds accounts whose phrase the user has just seen or typed, and selects the one where their money is, also if the device
 * had it already. Answers those that it didn't have yet.
 */
export function addWallets(accounts: readonly WalletAccount[], isTestnet: boolean): WalletAccount[] {
  const { addresses } = getAppState();
  const added = accounts.filter((account) => !has(addresses, account));
  const all = [...addresses, ...added];
  const { address } = fullest(accounts, { isTestnet });
  const selected = all.findIndex((account) => account.address.equals(address));
  rootStore().set(saveAccounts, { addresses: all, selected }, isTestnet);
  for (const account of accounts) markAddressSecured(account.address);
  return added;
}

/** Takes back what `addWallets` answered, and nothing else. */
export function removeWallets(added: readonly WalletAccount[], isTestnet: boolean): void {
  const addresses = getAppState().addresses.filter((account) => !has(added, account));
  rootStore().set(saveAccounts, { addresses, selected: addresses.length - 1 }, isTestnet);
}

const has = (accounts: readonly WalletAccount[], { address }: WalletAccount) =>
  accounts.some((account) => account.address.equals(address));

/** The account that is known to hold most; V5R1, which this app makes, where that decides nothing. Asks no server. */
const fullest = (accounts: readonly WalletAccount[], network: Network): WalletAccount =>
  accounts.reduce((best, account) => {
    const more = heldBy(account, network) - heldBy(best, network);
    return more > 0n || (more === 0n && account.version === WalletVersions.v5R1) ? account : best;
  });

/** Less is what somebody has left over, and hides no dollars. */
const LEAST_COINS = toNano('0.1');

/** Nanotons, or 0 while they aren't known. Tokens count for more than a leftover: somebody may have received dollars alone. */
function heldBy({ address }: WalletAccount, network: Network): bigint {
  const lite = queryClient.getQueryData(accountLiteQuery(address, network).queryKey);
  if (!lite) return 0n;
  const coins = BigInt(lite.account.balance.coins);
  if (coins >= LEAST_COINS) return coins;
  const tokens = queryClient.getQueryData(hintsFullQuery(address, network).queryKey)?.hints ?? [];
  const isShown = filterHint(['scam', 'balance'], {});
  return tokens.some((token) => isShown(getHintFull(token, network.isTestnet))) ? LEAST_COINS : coins;
}
