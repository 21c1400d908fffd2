/*
 * Hands a signed transfer to `openTransfers` and tells the user how it went where that needs
 * saying. The attempt's `onPost` is awaited first, then the caller's `onSigned` gets the signed
 * message, and after that the posting starts. A transfer that wasn't sent goes to `sayNotSent` at
 * once, while a doubtful one is announced by way of `leaveAfter`. Whatever the outcome, it is
 * returned along with the transfer's body.
 */
import type { TransferParams } from '@/navigation/params/transfer';
import type { Outcome, PostRequest } from '@/sync/transfers/createOpenTransfers';
import { openTransfers } from '@/sync/transfers/openTransfers';
import type { Cell } from '@/ton/cell/Cell';
import { paymentText } from '@/ui/transfer/paymentText';
import { announceOutcome, type NamedTransfer } from './announceOutcome';
import type { Attempt, Posted } from './createPayment';

/** Whoever has asked for a payment on TON. */
export type Caller = Pick<TransferParams, 'callback' | 'onSigned' | 'isDue'> & Pick<Attempt, 'isForPage'>;

export type NotSent = Extract<Outcome, { status: 'notSent' }>;

interface SignedPayment extends Pick<PostRequest, 'transfer' | 'network' | 'state' | 'record' | 'recipients'> {
  onSigned?: Caller['onSigned'];
  sayNotSent(outcome: NotSent, transfer: NamedTransfer): void;
}

/** The way to pay on TON, once a software or a hardware wallet has signed. */
export async function postSigned(payment: SignedPayment, attempt: Attempt): Promise<Posted<Cell>> {
  const { transfer, network, state, record, recipients, onSigned, sayNotSent } = payment;
  const { landings, onTaken, dismissed, isForPage } = attempt;
  // If this rejects, nothing has been handed out or posted yet.
  await attempt.onPost();
  onSigned?.(transfer.external, transfer.body);
  // The attempt's `landings` come last, so they replace any that `state` brings along.
  const request = { transfer, network, record, recipients, state: { ...state, landings } };
  const outcome = await openTransfers.post({ ...request, onTaken, dismissed, isForPage });

  const named = { ...transfer, payment: paymentText(record, network, transfer.wallet.address) };
  if (outcome.status === 'notSent') sayNotSent(outcome, named);
  else if (outcome.status === 'unknown' || outcome.missing > 0) {
    // Reached for a sent transfer too when `missing` is above 0. With `missing` at 0 nothing is
    // announced here.
    attempt.leaveAfter((buttons) => announceOutcome(outcome, named, buttons));
  }
  return { outcome, result: transfer.body };
}
