import { settleOnce } from '@/core/calls/settleOnce';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import type { TransferParams } from '@/navigation/params/transfer';
import { type PostRequest, SigningRefused } from '@/sync/transfers/createOpenTransfers';
import { openTransfers } from '@/sync/transfers/openTransfers';
import type { FinalOutcome, NotSent } from '@/ton/postTransfer';
import { once } from '@/ui/feedback/once';
import { showAlert } from '@/ui/feedback/showAlert';
import { announceOutcome, announceRefusedSigning } from './announceOutcome';

/** Whoever has asked for the payment. */
export type Caller = Pick<TransferParams, 'callback' | 'onSigned' | 'isDue' | 'isOverForm'>;

interface PaymentScreen {
  /** Goes on to where a transfer that is on its way leads. */
  leave(): void;
  /** Something has gone wrong before anything was posted. */
  onFailure(): void;
  /** The screen has gone, and nothing was sent. */
  onCancelled(): void;
}

interface Posting extends Omit<PostRequest, 'onTaken' | 'isDismissed'> {
  /** Tells the user. `isOver`: the screen has gone or is going. */
  onNotSent(outcome: NotSent & FinalOutcome, isOver: boolean): void;
  onSent?(): void;
}

/**
 * One opening of a screen that pays, whoever signs, up to the one answer that its caller gets. It outlasts the screen: once
 * a transfer is posted, only the chain decides on that answer.
 */
export function createPayment({ callback, onSigned, isDue, isOverForm }: Caller, screen: PaymentScreen) {
  const closing = new AbortController();
  const { signal } = closing;
  const answer = settleOnce(callback);
  let isAttempting = false;
  /** A transfer is out that was sent, or still may be. */
  let isPosted = false;
  /** The screen has gone or is going: nothing more is signed. */
  let isOver = false;
  /** It was the user who closed it. */
  let isDismissed = false;

  const leave = once(() => {
    isOver = true;
    if (!signal.aborted) screen.leave();
  });
  const cancel = once(() => {
    answer(false, null);
    screen.onCancelled();
  });

  return {
    /** Aborts when the screen has gone. */
    signal,

    /** What is shown must not change now. */
    isBusy: () => isAttempting || isOver,

    /** The order can't be sent in any way. */
    refuse: (): void => answer(false, null),

    /** `send` checks, signs and calls `post`. Ends when there is nothing more to wait for, and never rejects. */
    async attempt(send: () => Promise<void>): Promise<void> {
      if (isAttempting || isOver) return;
      isAttempting = true;
      try {
        await send();
      } catch (error) {
        if (!signal.aborted && !announceRefusedSigning(error)) {
          captureError(error, 'confirmation:send');
          // What is out is never called failed: the user would pay again.
          if (isPosted) leave();
          else screen.onFailure();
        }
      }
      isAttempting = false;
      if (isOver && !isPosted) cancel();
    },

    /** What was signed after the screen had gone is thrown away. */
    async post({ onNotSent, onSent, ...request }: Posting): Promise<void> {
      const { transfer } = request;
      if ((await isDue?.()) === false) throw new SigningRefused('wentThrough');
      signal.throwIfAborted();
      onSigned?.(transfer.external);
      isPosted = true;
      // Where nobody waits for the outcome, the user needn't either.
      const onTaken = callback ? undefined : leave;
      const listener = { onTaken, isDismissed: () => isDismissed };
      const outcome = await openTransfers.post({ ...request, ...listener }).catch((error) => {
        isPosted = false;
        throw error;
      });

      if (outcome.status === 'notSent') {
        onNotSent(outcome, isOver);
      } else if (outcome.status === 'unknown' || outcome.missing > 0) {
        isOver = true;
        // Leaving may send the app to the background: this has to be read first.
        announceOutcome(outcome, transfer, [{ text: t('common.ok'), onPress: leave }]);
      } else if (isDismissed && (isOverForm || !callback)) {
        // He may think it cancelled, and stand before the filled send screen.
        showAlert(t('transfer.outcome.wentThrough'));
      }
      const final = outcome.status === 'unknown' ? await outcome.final : outcome;
      isPosted = final.status === 'sent';
      if (!isPosted) return;
      answer(true, transfer.body);
      onSent?.();
      if (!isOver) leave();
    },

    /** The screen has gone. */
    close(): void {
      isDismissed = !isOver;
      isOver = true;
      closing.abort();
      if (!isPosted) cancel();
    },
  };
}
