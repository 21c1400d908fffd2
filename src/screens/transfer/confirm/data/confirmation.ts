import { settleOnce } from '@/core/calls/settleOnce';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import type { TransferParams } from '@/navigation/params/transfer';
import type { KeysAuth } from '@/security/keysAuth';
import type { SigningState } from '@/sync/transfers/createOpenTransfers';
import { GaslessSendError } from '@/sync/transfers/gaslessRelay';
import { openTransfers } from '@/sync/transfers/openTransfers';
import type { NotSent } from '@/ton/postTransfer';
import { confirmAlert } from '@/ui/feedback/confirmAlert';
import { once } from '@/ui/feedback/once';
import { type AlertButton, showAlert } from '@/ui/feedback/showAlert';
import { announceOutcome, announceRefusedSigning } from '../../data/announceOutcome';
import { buildTransfer, transferTimeout } from '../../data/buildTransfer';
import { continuesAnyway } from '../../data/continuesAnyway';
import { keepingExtraCurrency } from '../../data/estimateFees';
import type { LoadedTransfer } from './loadedTransfer';
import { type Objection, objectionsTo } from './objections';
import { pendingRecordOf } from './pendingRecord';
import { withTokensAtHand } from './tokensAtHand';
import { trackCancelled, trackSent } from './transferEvents';

/** What a confirmation needs of its screen. */
export interface ConfirmationScreen extends Pick<KeysAuth, 'authenticate'> {
  /** Goes on to where a transfer that is on its way leads. */
  leave(): void;
  goBack(): void;
  /** Loads the order again, with its fee in coins. */
  payInCoins(): void;
}

/** What is known when Confirm is pressed. */
export interface Press {
  /** Of the paying wallet, in nanotons. */
  balance: bigint;
  /** The user's id at the card service. */
  quillonID?: string;
}

/**
 * One opening of the confirmation, from Confirm to the one answer that its caller gets. It outlasts the screen: once a
 * transfer is posted, only the chain decides on that answer.
 */
export function createConfirmation(
  { callback, onSigned }: Pick<TransferParams, 'callback' | 'onSigned'>,
  screen: ConfirmationScreen,
) {
  const closing = new AbortController();
  const { signal } = closing;
  const answer = settleOnce(callback);
  let shown: LoadedTransfer | null = null;
  let isConfirming = false;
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
    if (shown) trackCancelled(shown);
  });

  async function send(transfer: LoadedTransfer, { balance, quillonID }: Press): Promise<void> {
    const { account, network, draft, config, order, loadedAt } = transfer;
    const now = transfer.state.now + Math.max(0, Date.now() - loadedAt) / 1000;
    for (const objection of objectionsTo(transfer, { ...transfer.state, balance, now })) {
      if (!(await isOverruled(objection))) return;
    }
    signal.throwIfAborted();
    const keys = await screen.authenticate({ selectedAccount: account, cancelable: true }).catch(() => null);
    if (!keys) return;

    const state = await openTransfers.prepareSigning(draft.wallet, network, signal);
    if (!mayBeSigned(await withTokensAtHand(transfer, state.block, signal), state)) return;
    const timeout = transferTimeout(state.now, order.validUntil);
    const signing = { seqno: state.seqno, timeout, secretKey: keys.keyPair.secretKey };
    const signed = buildTransfer(keepingExtraCurrency(config, draft, state, timeout), signing);
    const record = pendingRecordOf(transfer, state.balance);

    signal.throwIfAborted();
    onSigned?.(signed.external);
    isPosted = true;
    // Where nobody waits for the outcome, the user needn't either.
    const onTaken = callback ? undefined : leave;
    const outcome = await openTransfers.post({ transfer: signed, network, state, record, onTaken }).catch((error) => {
      isPosted = false;
      throw error;
    });

    if (outcome.status === 'notSent') {
      announceOutcome(outcome, signed, signed.viaRelay && !isOver ? waysAfterRelay(outcome) : undefined);
    } else if (outcome.status === 'unknown' || outcome.missing > 0) {
      isOver = true;
      // Leaving may send the app to the background: this has to be read first.
      announceOutcome(outcome, signed, [{ text: t('common.ok'), onPress: leave }]);
    } else if (isDismissed && !callback) {
      // He may think it cancelled, and stand before the filled send screen.
      showAlert(t('transfer.outcome.wentThrough'));
    }
    const final = outcome.status === 'unknown' ? await outcome.final : outcome;
    isPosted = final.status === 'sent';
    if (!isPosted) return;
    answer(true, signed.body);
    trackSent(transfer, { amount: -record.amount, hash: signed.external.hash(), quillonID });
    if (!isOver) leave();
  }

  function waysAfterRelay(outcome: NotSent): AlertButton[] | undefined {
    if (outcome.reason !== 'refused') return undefined;
    const onPress = () => !signal.aborted && screen.goBack();
    if (outcome.refusal !== GaslessSendError.Cooldown) return [{ text: t('common.back'), onPress }];
    return [
      { text: t('transfer.error.gaslessCooldownPayTon'), onPress: screen.payInCoins },
      { text: t('transfer.error.gaslessCooldownWait'), style: 'cancel', onPress },
    ];
  }

  return {
    /** What is shown must not change now. */
    isBusy: () => isConfirming || isOver,

    /** The user has this before him. */
    show(transfer: LoadedTransfer): void {
      shown = transfer;
    },

    /** The order can't be sent in any way. */
    refuse: (): void => answer(false, null),

    /** Checks, signs and posts what is shown. Ends when there is nothing more to wait for, and never rejects. */
    async confirm(transfer: LoadedTransfer, press: Press): Promise<void> {
      if (isConfirming || isOver) return;
      isConfirming = true;
      try {
        await send(transfer, press);
      } catch (error) {
        if (!signal.aborted && !announceRefusedSigning(error)) {
          captureError(error, 'confirmation:send');
          // What is out is never called failed: the user would pay again.
          if (isPosted) leave();
          else showAlert(t('transfer.error.gaslessFailed'), t('transfer.error.gaslessFailedMessage'));
        }
      }
      isConfirming = false;
      if (isOver && !isPosted) cancel();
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

export type Confirmation = ReturnType<typeof createConfirmation>;

function isOverruled(objection: Objection): Promise<boolean> | false {
  if (objection.type === 'stop') {
    showAlert(objection.title, objection.message);
    return false;
  }
  return objection.type === 'warning' ? confirmAlert(objection.title) : continuesAnyway(t(objection.title));
}

/** Time has passed since the checks, and an earlier transfer may have spent the coins or tokens. Says so if it may not. */
function mayBeSigned(transfer: LoadedTransfer, state: SigningState): boolean {
  const stop = objectionsTo(transfer, state).find((objection) => objection.type === 'stop');
  if (stop) showAlert(stop.title, stop.message);
  return !stop;
}
