import type { LedgerOrder } from '@/navigation/params/transfer';
import type { RecordDraft } from '@/sync/transfers/createOpenTransfers';
import type { LoadedOrderMessage, LoadedTransfer } from '../../../transfer/confirm/data/loadedTransfer';
import { callsContract, decimalsOf, divided, shownTarget } from '../../../transfer/confirm/data/summary';
import { ledgerOrderToPendingTransactionBody } from '../../../transfer/data/ledgerOrderToPendingTransactionBody';

/** What history shows of a transfer until the chain has it. `balance` is what the wallet held when it signed. */
export function pendingRecordOf(order: LedgerOrder, { messages, fees }: LoadedTransfer, balance: bigint): RecordDraft {
  const message = messages[0]!;
  const body = bodyOf(order, message);
  const { address, bounceable } = body?.type === 'token' ? shownTarget(message) : message.addr;
  const hasCustomPayload = !!message.token?.transfer?.customPayload;
  return {
    fees: fees.value,
    amount: -(order.amountAll ? balance : order.amount),
    address,
    bounceable,
    messageTarget: message.addr.address,
    body,
    isIncomplete: !!order.stateInit || (body ? callsContract(message) || hasCustomPayload : !!order.payload),
  };
}

function bodyOf({ payload }: LedgerOrder, { amount, token }: LoadedOrderMessage): RecordDraft['body'] {
  if (payload?.type !== 'jetton-transfer') return ledgerOrderToPendingTransactionBody(payload);
  if (!token) return null;
  const { master, wallet, content, recipient } = token;
  const jetton = { master, wallet, symbol: content?.symbol ?? '', decimals: decimalsOf(token) };
  const { coins } = divided(amount, token);
  return ledgerOrderToPendingTransactionBody({ ...payload, jetton, bounceable: recipient?.bounceable, coins });
}
