import { t } from '@/i18n/t';
import { type Outcome, type SignedTransfer, SigningRefused } from '@/sync/transfers/createOpenTransfers';
import { GaslessSendError } from '@/sync/transfers/gaslessRelay';
import type { FinalOutcome, GivenUp } from '@/ton/postTransfer';
import { type AlertButton, showAlert } from '@/ui/feedback/showAlert';

/** `payment` names it by amount and recipient. */
export interface NamedTransfer extends Pick<SignedTransfer, 'messageCount' | 'viaRelay'> {
  payment?: string;
}

export type Texts = [title: string, message?: string];

/**
 * Says what `openTransfers.post` answered, whether the screen is still there or not; nothing when all was sent.
 * What becomes of an `unknown` transfer is told by `TransferNewsWatcher`. `buttons` stand in place of "OK".
 */
export function announceOutcome(outcome: Outcome, transfer: NamedTransfer, buttons?: readonly AlertButton[]): void {
  if (outcome.status === 'unknown') {
    announceUnknown({ payment: transfer.payment, next: outcome.next }, buttons);
    return;
  }
  const texts = setbackTexts(outcome, transfer);
  if (texts) showSetback(texts, { ...outcome, payment: transfer.payment }, buttons);
}

/** Null when all was sent. */
export function setbackTexts(
  outcome: FinalOutcome | Extract<Outcome, { status: 'notSent' }> | GivenUp,
  { messageCount, viaRelay }: NamedTransfer,
): Texts | null {
  if (outcome.status === 'lapsed') return [t('transfer.outcome.lapsed'), t('transfer.outcome.lapsedMessage')];
  if (outcome.status === 'notSent') {
    if (outcome.reason === 'overtaken') return overtakenTexts();
    return failureTexts(viaRelay && outcome.reason === 'refused' ? outcome.refusal : null);
  }
  if (outcome.missing === 0) return null;
  return [t('transfer.outcome.partlySent', { sent: messageCount - outcome.missing, count: messageCount })];
}

interface Unheard extends Pick<NamedTransfer, 'payment'> {
  heard?(): void;
  /** Stands on what isn't the last word. */
  final?: Promise<{ status: string }>;
}

/** The alert goes by itself if the payment goes through after all: nobody shall pay again for what it says. */
export function showSetback([title, message]: Texts, unheard: Unheard, buttons?: readonly AlertButton[]): void {
  const { payment, heard, final } = unheard;
  const answers = (buttons ?? [{ text: t('common.ok') }]).map((button) => ({
    ...button,
    onPress() {
      heard?.();
      button.onPress?.();
    },
  }));
  const close = showAlert(title, naming(payment, message), answers);
  void final?.then(({ status }) => status === 'sent' && close());
}

/** A message that begins with the payment that it is about. */
export const naming = (payment?: string, message?: string): string => [payment, message].filter(Boolean).join('\n');

interface Unknown extends Pick<NamedTransfer, 'payment'> {
  next: Promise<unknown>;
}

/** The alert goes by itself, as by its first button, when there is something newer to say. */
export function announceUnknown({ payment, next }: Unknown, buttons?: readonly AlertButton[]): void {
  const message = naming(payment, t('transfer.outcome.unknownMessage'));
  const close = showAlert(t('transfer.outcome.unknown'), message, buttons);
  void next.then(() => close() && buttons?.[0]?.onPress?.());
}

/** For what `prepareSigning` and `post` raise. False, with nothing said, for any error but their refusal. */
export function announceRefusedSigning(error: unknown): boolean {
  if (!(error instanceof SigningRefused)) return false;
  const texts: Record<SigningRefused['reason'], Texts> = {
    earlierOpen: [t('transfer.outcome.earlierOpen')],
    overtaken: overtakenTexts(),
    outdated: [t('transfer.error.gaslessFailed'), t('transfer.solana.error.blockhashExpired')],
    wentThrough: [t('transfer.outcome.wentThrough')],
    changed: [t('transfer.outcome.overtaken'), t('transfer.outcome.orderChanged')],
    alsoOnMainnet: [t('transfer.outcome.alsoOnMainnet'), t('transfer.outcome.alsoOnMainnetMessage')],
  };
  showAlert(...texts[error.reason]);
  return true;
}

export const overtakenTexts = (): Texts => [t('transfer.outcome.overtaken'), t('transfer.outcome.overtakenMessage')];

function failureTexts(relayRefusal: string | null): Texts {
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
