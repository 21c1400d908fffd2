import { t } from '@/i18n/t';
import type { WalletKeys } from '@/security/keys/walletKeys';
import type { Agreement } from '@/security/lock/agreement';
import type { SignedTransfer } from '@/sync/transfers/createOpenTransfers';
import { GaslessSendError } from '@/sync/transfers/gaslessRelay';
import { openTransfers } from '@/sync/transfers/openTransfers';
import { asShown } from '@/ton/wallets/walletState';
import { type AlertButton, showAlert } from '@/ui/feedback/showAlert';
import { announceOutcome, type NamedTransfer } from '../../data/announceOutcome';
import { buildTransfer, transferTimeout } from '../../data/buildTransfer';
import { type Attempt, createPayment } from '../../data/createPayment';
import { keepingTheRest } from '../../data/estimateFees';
import { type Caller, type NotSent, postSigned } from '../../data/postSigned';
import type { LoadedTransfer } from './loadedTransfer';
import { pendingRecordOf } from './pendingRecord';
import { mayBeSigned, raiseObjections } from './raiseObjections';
import { hasCoinsFor, recipientsOf } from './summary';
import { trackCancelled, trackSent } from './transferEvents';

/** What a confirmation needs of its screen. */
export interface ConfirmationScreen {
  /** Asks the user for the paying wallet's keys. Rejects without them. */
  authenticate(agreement: Agreement): Promise<WalletKeys>;
  /** Goes on to where a transfer that is on its way leads. */
  leave(agreement: Agreement): void;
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
  /** What `useIsImpostor` gives. */
  isImpostor(key: string): boolean;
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
  const { onSigned } = caller;

  async function send(transfer: LoadedTransfer, { balance, quillonID, isImpostor }: Press, attempt: Attempt) {
    const { network, draft, config, order } = transfer;
    if (await raiseObjections(transfer, balance)) return undefined;
    signal.throwIfAborted();
    attempt.agreement.throwIfOver();
    const keys = await screen.authenticate(attempt.agreement).catch(() => null);
    if (!keys) return undefined;

    const state = await openTransfers.prepareSigning(draft.wallet, network, signal);
    if (!(await mayBeSigned(transfer, state, signal))) return undefined;
    const timeout = transferTimeout(state.now, order.validUntil);
    const seen = asShown(state, balance);
    const signing = { ...state, timeout, secretKey: keys.keyPair.secretKey };
    const signed = buildTransfer(keepingTheRest(config, draft, seen, timeout), signing);
    const record = pendingRecordOf(transfer, seen.balance);

    const sayNotSent = (outcome: NotSent, named: NamedTransfer) =>
      announceOutcome(outcome, named, signal.aborted ? undefined : waysAfterRelay(outcome, signed, transfer));
    const recipients = recipientsOf(transfer, isImpostor);
    const request = { transfer: signed, network, state, record, recipients, onSigned, sayNotSent };
    const posted = await postSigned(request, attempt);
    const sent = { amount: -record.amount, hash: signed.external.hash(), quillonID };
    return { ...posted, onSent: () => trackSent(transfer, sent) };
  }

  function waysAfterRelay(
    outcome: NotSent,
    { viaRelay }: SignedTransfer,
    transfer: LoadedTransfer,
  ): AlertButton[] | undefined {
    if (!viaRelay || outcome.reason !== 'refused') return undefined;
    const onPress = () => !signal.aborted && screen.goBack();
    if (outcome.refusal !== GaslessSendError.Cooldown) return [{ text: t('common.back'), onPress }];
    const pay = { text: t('transfer.error.gaslessCooldownPayTon'), onPress: screen.payInCoins };
    const wait = { text: t('transfer.error.gaslessCooldownWait'), style: 'cancel', onPress } as const;
    return hasCoinsFor(transfer) ? [pay, wait] : [wait];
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
    confirm: (transfer: LoadedTransfer, press: Press) => payment.attempt((attempt) => send(transfer, press, attempt)),
  };
}

export type Confirmation = ReturnType<typeof createConfirmation>;
