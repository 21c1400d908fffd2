import type { LedgerOrder } from '@/navigation/params/transfer';
import type { RecordDraft } from '@/sync/transfers/createOpenTransfers';
import type { Gain, LoadedTransfer } from '../../../transfer/confirm/data/loadedTransfer';
import { callsContract, decimalsOf, onlyGainsOf } from '../../../transfer/confirm/data/summary';
import { ledgerOrderToPendingTransactionBody } from '../../../transfer/data/ledgerOrderToPendingTransactionBody';

/** What history shows of a transfer until the chain has it. `balance` is what the wallet held when it signed. */
export function pendingRecordOf(order: LedgerOrder, transfer: LoadedTransfer, balance: bigint): RecordDraft {
  const message = transfer.messages[0]!;
  const [first] = onlyGainsOf(transfer, balance).gains;
  const body = bodyOf(order, first!);
  const { address, bounceable } = first!.target;
  const isPlain = !message.token || message.token.transfer?.customPayload === null;
  return {
    fees: transfer.fees.value,
    amount: -(order.amountAll ? balance : order.amount),
    address,
    bounceable,
    messageTarget: message.addr.address,
    body,
    isIncomplete: !!order.stateInit || (body ? callsContract(message) || !isPlain : !!order.payload),
  };
}

/** Tokens are named however the order is written: the device knows only their plain transfer. */
function bodyOf({ payload }: LedgerOrder, { target, coins, token }: Gain): RecordDraft['body'] {
  if (!token) return payload?.type === 'jetton-transfer' ? null : ledgerOrderToPendingTransactionBody(payload);
  const { master, wallet, content, amount, transfer } = token;
  return ledgerOrderToPendingTransactionBody({
    type: 'jetton-transfer',
    amount,
    coins,
    jetton: { master, wallet, symbol: content?.symbol ?? '', decimals: decimalsOf(token) },
    destination: target.address,
    bounceable: target.bounceable,
    forwardPayload: transfer?.forwardPayload ?? null,
  });
}
