/*
 * Turns a loaded transfer into the draft of its history entry. Several messages become one batch
 * built from their totals, without an address; a single one is described by its first gain, and
 * bodyOf picks the body from what the message carries. Amounts are negative because they leave the
 * wallet.
 */
import type { RecordDraft } from '@/sync/transfers/createOpenTransfers';
import type { PendingTransactionBody } from '@/sync/transfers/pendingRecords';
import type { Gain, LoadedOrderMessage, LoadedTransfer } from './loadedTransfer';
import {
  gainsOf,
  gasOf,
  hasExtraCurrency,
  isPlainTransfer,
  jettonOf,
  onlyGainsOf,
  operationOf,
  totalsOf,
} from './summary';

/** What history shows of a transfer until the chain has it. `balance` is what the wallet held when it signed. */
export function pendingRecordOf(transfer: LoadedTransfer, balance: bigint): RecordDraft {
  const { messages, fees } = transfer;
  if (messages.length > 1) {
    const totals = totalsOf(messages);
    // Gas is taken out of coins but stays in the entry's amount: of 5 sent with 1 as gas, coins is
    // 4 and amount is -5.
    const body = {
      type: 'batch',
      tokens: totals.tokens.map((token) => ({ ...jettonOf(token), amount: token.amount })),
      coins: totals.amount - gasOf(gainsOf(transfer)).total,
      extraCurrency: hasExtraCurrency(totals) ? totals.extraCurrency : undefined,
    } as const;
    return { fees: fees.value, amount: -totals.amount, address: null, body };
  }
  const message = messages[0]!;
  // The history names the others once it has the entry.
  const shares = onlyGainsOf(transfer, balance);
  const [first] = shares.gains;
  // For tokens this can be the recipient, while messageTarget below keeps the contract that the
  // message itself goes to.
  const { address, bounceable } = first!.target;
  return {
    fees: { type: fees.type, value: fees.value },
    amount: -(message.amountAll ? balance : message.amount),
    address,
    bounceable,
    messageTarget: message.addr.address,
    body: bodyOf(message, first!, transfer),
    isIncomplete: !!message.token && !isPlainTransfer(message, shares),
  };
}

function bodyOf(
  message: LoadedOrderMessage,
  { target, coins }: Gain,
  { order, text, network }: LoadedTransfer,
): PendingTransactionBody | null {
  const { token, stateInit, extraCurrency } = message;
  if (token) {
    const { wallet, amount } = token;
    return {
      type: 'token',
      jetton: { ...jettonOf(token), wallet },
      target: target.address,
      bounceable: target.bounceable,
      amount,
      coins,
      comment: operationOf(message, network).comment ?? null,
    };
  }
  // A payload wins over text, and an empty text falls through. Null is left for coins alone.
  const cell = order.messages[0]!.payload;
  if (cell) return { type: 'payload', cell, stateInit, extraCurrency };
  if (text) return { type: 'comment', comment: text, extraCurrency };
  return extraCurrency ? { type: 'extra-currency', extraCurrency } : null;
}
