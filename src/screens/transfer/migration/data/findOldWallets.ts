import { isLastOfKey } from '@/core/appState/isLastOfKey';
import { t } from '@/i18n/t';
import type { DeletionCheck } from '@/security/removal/obstacle';
import { tonClient } from '@/sync/chain/clients';
import { oldWalletsOf } from '@/sync/chain/oldWallets';
import { fetchAccountNow } from '@/ton/client/accountAt';

/** Nanotons. Anybody can send dust, and moving less would cost most of it. */
export const WORTH_MOVING = 100_000_000n;

/**
 * The coins that deleting the last wallet of a key would leave behind on its older contracts, which a migration could still
 * empty. The chain is asked: the service decides for itself which wallets it counts as older.
 */
export const findOldWallets: DeletionCheck = async ({ address, publicKey }, network) => {
  if (network.isTestnet || !isLastOfKey(publicKey)) return null;
  const others = oldWalletsOf(publicKey).filter((wallet) => !wallet.address.equals(address));
  const accounts = await Promise.all(others.map((wallet) => fetchAccountNow(tonClient(network), wallet.address)));
  const balances = accounts.map(({ balance }) => BigInt(balance.coins));
  if (balances.reduce((sum, balance) => sum + balance, 0n) <= WORTH_MOVING) return null;
  const holders = others.filter((_, index) => balances[index]! > 0n).map((wallet) => `${wallet.address}`);
  return {
    title: t('deleteAccount.error.hasFunds'),
    message: [t('settings.migrateOldWallets'), ...holders].join('\n'),
  };
};
