import { t } from '@/i18n/t';
import { type SignedTransfer, SigningRefused } from '@/sync/transfers/createOpenTransfers';
import { GaslessSendError } from '@/sync/transfers/gaslessRelay';
import type { FinalOutcome, Lapsed, Outcome } from '@/ton/postTransfer';
import { type AlertButton, showAlert } from '@/ui/feedback/showAlert';

type SentTransfer = Pick<SignedTransfer, 'messageCount' | 'viaRelay'>;

/**
 * Says what `openTransfers.post` answered, whether the screen is still there or not; nothing when all was sent.
 * What becomes of an `unknown` transfer is told by `TransferNewsWatcher`. `buttons` stand in place of "OK".
 */
export function announceOutcome(outcome: Outcome, transfer: SentTransfer, buttons?: readonly AlertButton[]): void {
  if (outcome.status === 'unknown') {
    announceUnknown(outcome.next, buttons);
    return;
  }
  const [title, message] = setbackTexts(outcome, transfer) ?? [];
  if (title) showAlert(title, message, buttons);
}

/** Null when all was sent. */
export function setbackTexts(
  outcome: FinalOutcome | Lapsed,
  { messageCount, viaRelay }: SentTransfer,
): [title: string, message?: string] | null {
  if (outcome.status === 'lapsed') return [t('transfer.outcome.lapsed'), t('transfer.outcome.lapsedMessage')];
  if (outcome.status === 'notSent') {
    return failureTexts(viaRelay && outcome.reason === 'refused' ? outcome.refusal : null);
  }
  if (outcome.missing === 0) return null;
  return [t('transfer.outcome.partlySent', { sent: messageCount - outcome.missing, count: messageCount })];
}

/** The alert goes by itself, as by its first button, when there is something newer to say. */
export function announceUnknown(next: Promise<unknown>, buttons?: readonly AlertButton[]): void {
  void next.then(showAlert(t('transfer.outcome.unknown'), t('transfer.outcome.unknownMessage'), buttons));
}

/** For what `prepareSigning` and `post` raise. False, with nothing said, for any error but their refusal. */
export function announceRefusedSigning(error: unknown): boolean {
  if (!(error instanceof SigningRefused)) return false;
  showAlert(t(error.reason === 'wentThrough' ? 'transfer.outcome.wentThrough' : 'transfer.outcome.earlierOpen'));
  return true;
}

function failureTexts(relayRefusal: string | null): [title: string, message: string] {
  const failed = t('transfer.error.gaslessFailed');
  switch (relayRefusal) {
    case GaslessSendError.Cooldown:
      return [t('transfer.error.gaslessCooldownTitle'), t('transfer.error.gaslessCooldown')];
    case GaslessSendError.TryLater:
      return [failed, t('transfer.error.gaslessTryLaterMessage')];
    case GaslessSendError.NotEnough:
      return [failed, t('transfer.error.gaslessNotEnoughFundsMessage')];
    default:
      return [failed, relayRefusal || t('transfer.error.gaslessFailedMessage')];
  }
}
