import type { RecordDraft } from '@/sync/transfers/createOpenTransfers';
import type { PendingTransactionBody } from '@/sync/transfers/pendingRecords';
import type { Gain, LoadedOrderMessage, LoadedTransfer } from './loadedTransfer';
import { callsContract, decimalsOf, onlyGainsOf, operationOf, totalsOf } from './summary';

/** What history shows of a transfer until the chain has it. `balance` is what the wallet held when it signed. */
export function pendingRecordOf(transfer: LoadedTransfer, balance: bigint): RecordDraft {
  const { messages, fees } = transfer;
  if (messages.length > 1) {
    return { fees: fees.value, amount: -totalsOf(messages).amount, address: null, body: { type: 'batch' } };
  }
  const message = messages[0]!;
  // The history names the others once it has the entry.
  const [first] = onlyGainsOf(transfer, balance).gains;
  const { address, bounceable } = first!.target;
  return {
    fees: { type: fees.type, value: fees.value },
    amount: -(message.amountAll ? balance : message.amount),
    address,
    bounceable,
    messageTarget: message.addr.address,
    body: bodyOf(message, first!, transfer),
    // The send screen repeats a plain transfer of tokens, and nothing else that takes them.
    isIncomplete: !!message.token && (!message.token.transfer || callsContract(message)),
  };
}

function bodyOf(
  message: LoadedOrderMessage,
  { target, coins }: Gain,
  { order, text, network }: LoadedTransfer,
): PendingTransactionBody | null {
  const { token, stateInit, extraCurrency } = message;
  if (token) {
    const { master, wallet, content, amount } = token;
    return {
      type: 'token',
      jetton: { master, wallet, symbol: content?.symbol ?? '', decimals: decimalsOf(token) },
      target: target.address,
      bounceable: target.bounceable,
      amount,
      coins,
      comment: operationOf(message, network).comment ?? null,
    };
  }
  const cell = order.messages[0]!.payload;
  if (cell) return { type: 'payload', cell, stateInit, extraCurrency };
  if (text) return { type: 'comment', comment: text, extraCurrency };
  return extraCurrency ? { type: 'extra-currency', extraCurrency } : null;
}
