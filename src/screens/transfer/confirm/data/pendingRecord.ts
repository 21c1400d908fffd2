import type { PendingTransaction, PendingTransactionBody } from '@/sync/transfers/pendingRecords';
import type { LoadedOrderMessage, LoadedTransfer } from './loadedTransfer';
import { decimalsOf, operationOf, shownTarget, totalsOf } from './summary';

/** What history shows of a transfer until the chain has it. `balance` is what the wallet held when it signed. */
export function pendingRecordOf(
  transfer: LoadedTransfer,
  balance: bigint,
): Pick<PendingTransaction, 'fees' | 'amount' | 'address' | 'bounceable' | 'messageTarget' | 'body'> {
  const { messages, fees } = transfer;
  if (messages.length > 1) {
    return { fees: fees.value, amount: -totalsOf(messages).amount, address: null, body: { type: 'batch' } };
  }
  const message = messages[0]!;
  const { address, bounceable } = shownTarget(message);
  return {
    fees: { type: fees.type, value: fees.value },
    amount: -(message.amountAll ? balance : message.amount),
    address,
    bounceable,
    messageTarget: message.addr.address,
    body: bodyOf(message, transfer),
  };
}

function bodyOf(message: LoadedOrderMessage, { order, text, network }: LoadedTransfer): PendingTransactionBody | null {
  const { token, addr, stateInit, extraCurrency } = message;
  if (token) {
    const { master, content, recipient, amount } = token;
    return {
      type: 'token',
      jetton: { master, wallet: addr.address, symbol: content?.symbol ?? '', decimals: decimalsOf(token) },
      target: recipient.address,
      bounceable: recipient.bounceable,
      amount,
      comment: operationOf(message, network).comment ?? null,
      extraCurrency,
    };
  }
  const cell = order.messages[0]!.payload;
  if (cell) return { type: 'payload', cell, stateInit, extraCurrency };
  if (text) return { type: 'comment', comment: text, extraCurrency };
  return extraCurrency ? { type: 'extra-currency', extraCurrency } : null;
}
