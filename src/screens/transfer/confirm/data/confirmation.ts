import { t } from '@/i18n/t';
import type { WalletKeys } from '@/security/keys/walletKeys';
import { GaslessSendError } from '@/sync/transfers/gaslessRelay';
import { openTransfers } from '@/sync/transfers/openTransfers';
import type { NotSent } from '@/ton/postTransfer';
import { type AlertButton, showAlert } from '@/ui/feedback/showAlert';
import { announceOutcome } from '../../data/announceOutcome';
import { buildTransfer, transferTimeout } from '../../data/buildTransfer';
import { type Caller, createPayment } from '../../data/createPayment';
import { keepingExtraCurrency } from '../../data/estimateFees';
import type { LoadedTransfer } from './loadedTransfer';
import { pendingRecordOf } from './pendingRecord';
import { mayBeSigned, raiseObjections } from './raiseObjections';
import { trackCancelled, trackSent } from './transferEvents';

/** What a confirmation needs of its screen. */
export interface ConfirmationScreen {
  /** Asks the user for the paying wallet's keys. Rejects without them. */
  authenticate(): Promise<WalletKeys>;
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

/** One opening of the confirmation, from Confirm to the one answer that its caller gets. */
export function createConfirmation(caller: Caller, screen: ConfirmationScreen) {
  let shown: LoadedTransfer | null = null;
  const payment = createPayment(caller, {
    leave: screen.leave,
    onFailure: () => showAlert(t('transfer.error.gaslessFailed'), t('transfer.error.gaslessFailedMessage')),
    onCancelled: () => shown && trackCancelled(shown),
  });
  const { signal } = payment;

  async function send(transfer: LoadedTransfer, { balance, quillonID }: Press): Promise<void> {
    const { network, draft, config, order } = transfer;
    if (await raiseObjections(transfer, balance)) return;
    signal.throwIfAborted();
    const keys = await screen.authenticate().catch(() => null);
    if (!keys) return;

    const state = await openTransfers.prepareSigning(draft.wallet, network, signal);
    if (!(await mayBeSigned(transfer, state, signal))) return;
    const timeout = transferTimeout(state.now, order.validUntil);
    const signing = { seqno: state.seqno, timeout, secretKey: keys.keyPair.secretKey };
    const signed = buildTransfer(keepingExtraCurrency(config, draft, state, timeout), signing);
    const record = pendingRecordOf(transfer, state.balance);

    await payment.post({
      transfer: signed,
      network,
      state,
      record,
      onNotSent: (outcome, isOver) =>
        announceOutcome(outcome, signed, signed.viaRelay && !isOver ? waysAfterRelay(outcome) : undefined),
      onSent: () => trackSent(transfer, { amount: -record.amount, hash: signed.external.hash(), quillonID }),
    });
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
    isBusy: payment.isBusy,
    refuse: payment.refuse,
    close: payment.close,

    /** The user is looking at this. */
    show(transfer: LoadedTransfer): void {
      shown = transfer;
    },

    /** Checks, signs and posts what is shown. Ends when there is nothing more to wait for, and never rejects. */
    confirm: (transfer: LoadedTransfer, press: Press) => payment.attempt(() => send(transfer, press)),
  };
}

export type Confirmation = ReturnType<typeof createConfirmation>;
