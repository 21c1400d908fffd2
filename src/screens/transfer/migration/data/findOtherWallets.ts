import { isLastOfKey } from '@/core/appState/isLastOfKey';
import { t } from '@/i18n/t';
import type { DeletionCheck } from '@/security/removal/obstacle';
import { tonClient } from '@/sync/chain/clients';
import { oldWalletsOf } from '@/sync/chain/oldWallets';
import type { Address } from '@/ton/address';
import { fetchAccountNow } from '@/ton/client/accountAt';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';

/** Nanotons. Anybody can send dust, and moving less would cost most of it. */
const WORTH_MOVING = 100_000_000n;

/**
 * What deleting the last wallet of a key would leave behind on its other contracts: the older ones, which a migration could
 * still empty, and W5, which the user may never have added. The chain is asked: the service decides for itself which
 * wallets it counts as older.
 */
export const findOtherWallets: DeletionCheck = async ({ address, publicKey }, network) => {
  if (network.isTestnet || !isLastOfKey(publicKey)) return null;

  /** Those that hold coins, if it is worth a word. */
  const holdersOf = async (wallets: readonly { address: Address }[]): Promise<string[]> => {
    const others = wallets.filter((wallet) => !wallet.address.equals(address));
    const accounts = await Promise.all(others.map((wallet) => fetchAccountNow(tonClient(network), wallet.address)));
    const balances = accounts.map(({ balance }) => BigInt(balance.coins));
    if (balances.reduce((sum, balance) => sum + balance, 0n) <= WORTH_MOVING) return [];
    return others.filter((_, index) => balances[index]! > 0n).map((wallet) => `${wallet.address}`);
  };
  const [older, w5] = await Promise.all([
    holdersOf(oldWalletsOf(publicKey)),
    holdersOf([contractFromPublicKey(publicKey, WalletVersions.v5R1, network.isTestnet)]),
  ]);
  const advice = [
    ...(older.length > 0 ? [t('settings.migrateOldWallets'), ...older] : []),
    ...(w5.length > 0 ? [t('deleteAccount.error.onW5'), ...w5] : []),
  ];
  return advice.length > 0 ? { title: t('deleteAccount.error.hasFunds'), message: advice.join('\n') } : null;
};
