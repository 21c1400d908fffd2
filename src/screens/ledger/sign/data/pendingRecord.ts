import type { RecordDraft } from '@/sync/transfers/createOpenTransfers';
import { callsContract, decimalsOf, shownTarget } from '../../../transfer/confirm/data/summary';
import { ledgerOrderToPendingTransactionBody } from '../../../transfer/data/ledgerOrderToPendingTransactionBody';
import type { PreparedTransfer } from './prepareTransfer';

/** What history shows of a transfer until the chain has it. `balance` is what the wallet held when it signed. */
export function pendingRecordOf(transfer: PreparedTransfer, balance: bigint): RecordDraft {
  const { order, message, fees } = transfer;
  const body = bodyOf(transfer);
  const { address, bounceable } = body?.type === 'token' ? shownTarget(message) : message.addr;
  const hasCustomPayload = !!message.token?.transfer?.customPayload;
  return {
    fees,
    amount: -(order.amountAll ? balance : order.amount),
    address,
    bounceable,
    messageTarget: message.addr.address,
    body,
    isIncomplete: !!order.stateInit || (body ? callsContract(message) || hasCustomPayload : !!order.payload),
  };
}

function bodyOf({ order: { payload }, message: { token } }: PreparedTransfer): RecordDraft['body'] {
  if (payload?.type !== 'jetton-transfer') return ledgerOrderToPendingTransactionBody(payload);
  if (!token) return null;
  const { master, wallet, content, recipient } = token;
  const jetton = { master, wallet, symbol: content?.symbol ?? '', decimals: decimalsOf(token) };
  return ledgerOrderToPendingTransactionBody({ ...payload, jetton, bounceable: recipient?.bounceable });
}
