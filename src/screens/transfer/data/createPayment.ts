import { settleOnce } from '@/core/calls/settleOnce';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import type { IsDue } from '@/navigation/params/transfer';
import { type Agreement, agree } from '@/security/lock/agreement';
import { SigningRefused } from '@/sync/transfers/createOpenTransfers';
import { openTransfers } from '@/sync/transfers/openTransfers';
import { once } from '@/ui/feedback/once';
import type { AlertButton } from '@/ui/feedback/showAlert';
import { announceRefusedSigning } from './announceOutcome';

interface PaymentCaller<Result> {
  callback?: ((ok: boolean, result: Result | null) => void) | null;
  isDue?: IsDue;
  /** The page that asks is in front again afterwards, and not a row that says what was paid. */
  isForPage?: boolean;
}

interface PaymentScreen {
  /** Goes on to where a transfer that is on its way leads. */
  leave(agreement: Agreement): void;
  /** Something has gone wrong before anything was posted. */
  onFailure(error: unknown): void;
  /** The screen has gone, and nothing was sent. */
  onCancelled?(): void;
}

/** What a chain's own way to pay needs of the screen. */
export interface Attempt {
  /** Wait for it right before something goes out. It raises if nothing shall. */
  onPost(): Promise<void>;
  /** To what the user saw when they pressed. */
  agreement: Agreement;
  /** Of `openTransfers`, when the user pressed. */
  landings: number;
  /** It is on its way. */
  onTaken?(): void;
  /** Aborts when the user closes the screen while it waits. */
  dismissed: AbortSignal;
  isForPage?: boolean;
  /** For what has to be read first: leaving may send the app to the background. */
  leaveAfter(say: (buttons: AlertButton[]) => void): void;
}

/** Something is out that was signed for the caller. */
export interface Posted<Result> {
  outcome: { status: string; final?: Promise<{ status: string }> };
  /** What the caller gets once it is known to be sent. */
  result: Result;
  onSent?(): void;
}

/** Payments that are out while their screen is there, and whether they are known to be sent. */
const onScreen = new Map<AbortSignal, { isSent: boolean }>();

/**
 * A page can put its request over the screen of a payment that is on its way. The user may take that for the same one, which
 * wants to be confirmed again: they have to read first what became of it.
 */
function refuseOverAnother(own: AbortSignal): void {
  const other = [...onScreen].find(([screen]) => screen !== own);
  if (!other) return;
  const [screen, { isSent }] = other;
  if (isSent) onScreen.delete(screen);
  throw new SigningRefused(isSent ? 'overtaken' : 'earlierOpen');
}

/**
 * One opening of a screen that pays, on any chain and whoever signs, up to the one answer that its caller gets. It outlasts
 * the screen: once a transfer is posted, only the chain decides on that answer.
 */
export function createPayment<Result>(caller: PaymentCaller<Result>, screen: PaymentScreen) {
  const { callback, isDue, isForPage } = caller;
  const closing = new AbortController();
  const { signal } = closing;
  const answer = settleOnce(callback);
  /** Of the last press. */
  let agreement = agree();
  let isAttempting = false;
  /** So many transfers were sent, or still may be. */
  let out = 0;
  /** The screen has gone or is going: nothing more is signed. */
  let isOver = false;
  /** It was the user who closed it. */
  const dismissal = new AbortController();

  const leave = once(() => {
    isOver = true;
    if (!signal.aborted) screen.leave(agreement);
  });
  const cancel = once(() => {
    answer(false, null);
    screen.onCancelled?.();
  });
  const cancelIfOver = () => isOver && out === 0 && cancel();

  function takeBack(): void {
    out--;
    if (out === 0) onScreen.delete(signal);
  }

  /** The caller hears no only when nothing that was signed for it can run any more. */
  async function follow({ outcome, result, onSent }: Posted<Result>): Promise<void> {
    // One that was refused may be paid again, in whichever way.
    if (outcome.status !== 'sent' && outcome.status !== 'unknown') onScreen.delete(signal);
    const { status } = (await outcome.final) ?? outcome;
    // Either answer might be false, and a no has the caller ask for the money again.
    if (status === 'unclear') return;
    if (status !== 'sent') {
      takeBack();
      cancelIfOver();
      return;
    }
    if (onScreen.has(signal)) onScreen.set(signal, { isSent: true });
    answer(true, result);
    try {
      onSent?.();
    } catch (error) {
      // What is out is never called failed: the user would pay again.
      captureError(error, 'payment:sent');
    }
    if (!isOver) leave();
  }

  return {
    /** Aborts when the screen has gone. */
    signal,

    /** What is shown must not change now. */
    isBusy: () => isAttempting || isOver,

    /** The order can't be sent in any way. */
    refuse: (): void => answer(false, null),

    /** `send` checks, signs and posts, and raises only while nothing is out. Ends when the user may try again, and never rejects. */
    async attempt(send: (attempt: Attempt) => Promise<Posted<Result> | undefined>): Promise<void> {
      if (isAttempting || isOver) return;
      isAttempting = true;
      agreement = agree();
      let isOut = false;
      const attempt: Attempt = {
        agreement,
        landings: openTransfers.landings(),
        async onPost() {
          if ((await isDue?.()) === false) throw new SigningRefused('wentThrough');
          signal.throwIfAborted();
          attempt.agreement.throwIfOver();
          isOut = true;
          out++;
          onScreen.set(signal, { isSent: false });
        },
        // Where nobody waits for the outcome, the user needn't either.
        onTaken: callback ? undefined : leave,
        dismissed: dismissal.signal,
        isForPage,
        leaveAfter(say) {
          isOver = true;
          say([{ text: t('common.ok'), onPress: leave }]);
        },
      };
      try {
        refuseOverAnother(signal);
        const posted = await send(attempt);
        if (posted) void follow(posted);
      } catch (error) {
        if (isOut) takeBack();
        cancelIfOver();
        if (!signal.aborted && !announceRefusedSigning(error)) {
          captureError(error, 'payment:attempt');
          screen.onFailure(error);
        }
      }
      isAttempting = false;
    },

    /** The screen has gone. */
    close(): void {
      if (!isOver) dismissal.abort();
      isOver = true;
      closing.abort();
      onScreen.delete(signal);
      cancelIfOver();
    },
  };
}
