/*
 * Serves a page's transfer on a hardware wallet: decodes it, makes sure that the device is there,
 * reads its one message and opens the Ledger confirmation. A jetton transfer becomes an order with
 * its fields spelled out, another message a simple order. Failures before the confirmation are
 * answered at once; after that, hearTransfer makes the answer from what the screen reports.
 */
import { createSimpleLedgerOrder } from '@/navigation/orders/createLedgerOrder';
import type { LedgerOrder } from '@/navigation/params/transfer';
import { chainNow } from '@/sync/blocks/chainClock';
import { parseAddress } from '@/ton/address';
import { readJettonTransfer } from '@/ton/contracts/jettonTransfer';
import { type AskedWallet, membersOf, Refusal, type RequestedMessage, readTransfer } from '@/tonconnect/checks';
import { ErrorCodes, type Question, SendTransactionError } from '@/tonconnect/protocol';
import { type Channel, decode, hearTransfer, refuse, requesterOf } from '../data/serveRequest';
import type { PageHost } from './pageContext';

/** A page's transfer for a hardware wallet, which signs one message at a time. */
export function serveLedgerTransfer(question: Question, channel: Channel, { ledger, navigation }: PageHost) {
  const params = decode(question, channel);
  if (params instanceof Refusal) return refuse(question, channel, params);
  // This comes before the message is checked, so without a device even an invalid message hears
  // 'Ledger not connected'.
  if (!ledger.tonTransport) {
    ledger.onShowLedgerConnectionError();
    return channel.answer(new SendTransactionError(question.id, ErrorCodes.UNKNOWN_APP_ERROR, 'Ledger not connected'));
  }
  const transfer = readOneMessage(params, channel.wallet);
  if (transfer instanceof Refusal) return refuse(question, channel, transfer);

  const { message, validUntil } = transfer;
  const order = {
    ...(validateLedgerJettonTransfer(message) ?? createSimpleLedgerOrder(message)),
    validUntil,
    app: requesterOf(channel.app),
  };
  // On this road pages read the message one level deeper.
  const answer: Channel['answer'] = (plain) =>
    channel.answer('result' in plain ? { result: { result: plain.result }, id: plain.id } : plain);
  // Only the answer is replaced. A result 'x' reaches the page as { result: { result: 'x' } } with
  // its id, and a refusal goes through unchanged.
  navigation.navigateLedgerSignTransfer({ text: null, order, ...hearTransfer(question, { ...channel, answer }) });
}

function readOneMessage(params: unknown, wallet: AskedWallet) {
  // Counted ahead of the full reading, so that none or two messages get this text and not a
  // general one.
  const { messages } = membersOf(params);
  if (!Array.isArray(messages) || messages.length !== 1) return new Refusal('Invalid messages count');
  const { address } = membersOf(messages[0]);
  if (typeof address !== 'string' || !parseAddress(address)) return new Refusal('Invalid address');

  const transfer = readTransfer(params, wallet, chainNow());
  if (transfer instanceof Refusal) {
    // A refusal with a fault keeps its notice and its log entry, but the page reads only 'Bad
    // request'.
    return transfer.fault ? new Refusal('Bad request', transfer.notice, transfer.fault) : transfer;
  }
  const message = transfer.messages[0]!;
  // The device can't sign them, and without them it would be another payment.
  return message.extraCurrency
    ? new Refusal('Bad request', 'invalidRequest')
    : { message, validUntil: transfer.validUntil };
}

/** The order for a message that transfers jettons, which the device can then show. Null for any other. */
export function validateLedgerJettonTransfer({
  target,
  amount,
  payload,
  stateInit,
}: RequestedMessage): LedgerOrder | null {
  // No payload, a payload that can't be read as a jetton transfer, and one without an address for
  // the rest all end in null, and the caller makes a simple order.
  const transfer = payload && readJettonTransfer(payload);
  if (!transfer?.responseDestination) return null;
  const { forwardTonAmount: forwardAmount, responseDestination, ...rest } = transfer;
  return {
    type: 'ledger',
    target,
    amount,
    amountAll: false,
    stateInit,
    payload: { type: 'jetton-transfer', ...rest, responseDestination, forwardAmount, knownJetton: null },
  };
}
