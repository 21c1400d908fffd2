import { isLastOfKey } from '@/core/appState/isLastOfKey';
import { t } from '@/i18n/t';
import type { DeletionCheck } from '@/security/removal/obstacle';
import { queryClient } from '@/sync/cache/queryClient';
import { tonClient } from '@/sync/chain/clients';
import { oldWalletsOf, oldWalletsQuery } from '@/sync/chain/oldWallets';
import { fetchAccountNow } from '@/ton/client/accountAt';

/** Nanotons. Anybody can send dust, and moving less would cost most of it. */
export const WORTH_MOVING = 100_000_000n;

/**
 * The coins that deleting the last wallet of a key would leave behind on its older contracts, which a migration could still
 * empty. The chain is asked: the service decides for itself which wallets it counts as older.
 */
export const findOldWallets: DeletionCheck = async (account, network) => {
  const { address, publicKey } = account;
  if (network.isTestnet || !isLastOfKey(publicKey)) return null;
  const others = oldWalletsOf(publicKey).filter((wallet) => !wallet.address.equals(address));
  const accounts = await Promise.all(others.map((wallet) => fetchAccountNow(tonClient(network), wallet.address)));
  const balances = accounts.map(({ balance }) => BigInt(balance.coins));
  if (balances.reduce((sum, balance) => sum + balance, 0n) <= WORTH_MOVING) return null;
  // Else Settings offer no migration until the list is read again.
  queryClient.invalidateQueries({ queryKey: oldWalletsQuery(account).queryKey });
  const holders = others.filter((_, index) => balances[index]! > 0n).map((wallet) => `${wallet.address}`);
  return {
    title: t('deleteAccount.error.hasFunds'),
    message: [t('settings.migrateOldWallets'), ...holders].join('\n'),
  };
};
