import { settleOnce } from '@/core/calls/settleOnce';
import { type TextKey, t } from '@/i18n/t';
import { BLIND_SIGNING_OFF, hasStatus, LockedDeviceError, OtherDeviceError, REFUSED } from '@/ledger/errors';
import type { LedgerClient } from '@/ledger/LedgerClient.types';
import { checkLedgerTonAppVersion, isLedgerTonAppReady, type Polling } from '@/ledger/tonApp';
import type { TransferCallback } from '@/navigation/params/transfer';
import { LostLinkError } from '@/platform/ledger/link';
import { showAlert } from '@/ui/feedback/showAlert';
import type { LedgerTransport } from './useLedgerTransport';

export interface SignFailure extends Polling {
  error: unknown;
  /** Hears false at once. Not for a screen on which the user can try again. */
  callback?: TransferCallback | null;
  navigation?: { goBack(): void };
  /** Of the payload. "unsafe" is whatever the device can't show. */
  type?: string;
  ledgerContext: Pick<LedgerTransport, 'tonTransport' | 'onShowLedgerConnectionError' | 'onOtherLedger'>;
  /** It was a sign-in at the card service. */
  auth?: boolean;
}

/** What remains to be tried where the device gives no reason. */
const RECONNECT = 'hardwareWallet.verifyAddress.failedMessage';

/** Finds out why a signing failed, and tells the user the first thing to put right. Says nothing once `signal` aborts. */
export async function handleLedgerSignError(failure: SignFailure): Promise<void> {
  const { error, callback, navigation, ledgerContext, auth, signal } = failure;
  settleOnce(callback)(false, null);
  const authTitle = auth ? t('products.nuvela.enroll.failed.title') : undefined;

  if (error instanceof LockedDeviceError) {
    const unlock = t('hardwareWallet.unlockLedgerDescription');
    showAlert(authTitle ?? unlock, authTitle && unlock);
    return;
  }
  if (!ledgerContext.tonTransport || error instanceof LostLinkError) {
    // Whoever connects it again finds the screen as it was.
    ledgerContext.onShowLedgerConnectionError(navigation?.goBack);
    return;
  }

  const title = authTitle ?? t('hardwareWallet.errors.transactionRejected');
  if (error instanceof OtherDeviceError) return ledgerContext.onOtherLedger(title);

  const obstacle = await obstacleOn(ledgerContext.tonTransport, failure);
  if (signal?.aborted) return;
  const back = t('common.back');
  if (obstacle) showAlert(title, t(obstacle));
  else if (hasStatus(error, REFUSED)) showAlert(title, t('hardwareWallet.errors.userCanceled'), [{ text: back }]);
  else showAlert(title, t(RECONNECT), [{ text: back, onPress: () => navigation?.goBack() }]);
}

async function obstacleOn(client: LedgerClient, failure: SignFailure): Promise<TextKey | null> {
  if (!(await isLedgerTonAppReady(client, failure))) return 'hardwareWallet.errors.openApp';
  if (!(await checkLedgerTonAppVersion(client))) return 'hardwareWallet.errors.updateApp';
  const settings = await client.getSettings().catch(() => null);
  const isBlindRefused = failure.type === 'unsafe' && settings?.blindSigningEnabled === false;
  if (isBlindRefused || hasStatus(failure.error, BLIND_SIGNING_OFF)) {
    return 'hardwareWallet.errors.unsafeTransfer';
  }
  return settings ? null : RECONNECT;
}
