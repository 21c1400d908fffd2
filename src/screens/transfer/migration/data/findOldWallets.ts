import { isLastOfKey } from '@/core/appState/isLastOfKey';
import { t } from '@/i18n/t';
import type { DeletionCheck } from '@/security/removal/obstacle';
import { tonClient } from '@/sync/chain/clients';
import { oldWalletsOf } from './migrate';

/** Nanotons. Anybody can send dust, and moving less would cost most of it. */
const WORTH_MOVING = 100_000_000n;

/**
 * What a migration could still move out of the key's older wallets, which deleting its last one would leave behind. The
 * chain is asked: the service decides for itself which wallets it counts as older.
 */
export const findOldWallets: DeletionCheck = async ({ address, publicKey }, network) => {
  if (network.isTestnet || !isLastOfKey(publicKey)) return null;
  const node = tonClient(network);
  const { last } = await node.getLastBlock();
  const older = oldWalletsOf(publicKey).filter((wallet) => !wallet.address.equals(address));
  const balances = await Promise.all(
    older.map(async (wallet) => BigInt((await node.getAccountLite(last.seqno, wallet.address)).account.balance.coins)),
  );
  if (balances.reduce((sum, balance) => sum + balance, 0n) <= WORTH_MOVING) return null;
  const holders = older.filter((_, index) => balances[index]! > 0n).map((wallet) => `${wallet.address}`);
  return {
    title: t('deleteAccount.error.hasFunds'),
    message: [t('settings.migrateOldWallets'), ...holders].join('\n'),
  };
};
