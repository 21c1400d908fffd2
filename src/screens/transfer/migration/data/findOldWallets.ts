import { isLastOfKey } from '@/core/appState/isLastOfKey';
import { t } from '@/i18n/t';
import { fetchOldWalletBalances } from '@/sync/chain/oldWallets';
import type { DeletionCheck } from '../../../settings/removal/data/obstacle';

/** Nanotons. Anybody can send dust, and moving less would cost most of it. */
const WORTH_MOVING = 100_000_000n;

/** What a migration could still move out of the key's older wallets, which deleting its last one would leave behind. */
export const findOldWallets: DeletionCheck = async ({ publicKey }, { isTestnet }) => {
  if (isTestnet || !isLastOfKey(publicKey)) return null;
  const { totalBalance } = await fetchOldWalletBalances(publicKey);
  if (BigInt(totalBalance) <= WORTH_MOVING) return null;
  return { title: t('deleteAccount.error.hasFunds'), message: t('settings.migrateOldWallets') };
};
