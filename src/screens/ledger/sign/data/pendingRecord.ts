import type { LedgerOrder } from '@/navigation/params/transfer';
import type { RecordDraft } from '@/sync/transfers/createOpenTransfers';
import type { Gain, LoadedTransfer } from '../../../transfer/confirm/data/loadedTransfer';
import { isPlainTransfer, jettonOf, onlyGainsOf } from '../../../transfer/confirm/data/summary';
import { ledgerOrderToPendingTransactionBody } from '../../../transfer/data/ledgerOrderToPendingTransactionBody';

/** What history shows of a transfer until the chain has it. `balance` is what the wallet held when it signed. */
export function pendingRecordOf(order: LedgerOrder, transfer: LoadedTransfer, balance: bigint): RecordDraft {
  const message = transfer.messages[0]!;
  const shares = onlyGainsOf(transfer, balance);
  const [first] = shares.gains;
  const body = bodyOf(order, first!);
  const { address, bounceable } = first!.target;
  const { token } = message;
  const isPlain = !token || (isPlainTransfer(message, shares) && token.transfer?.customPayload === null);
  return {
    fees: transfer.fees.value,
    amount: -(order.amountAll ? balance : order.amount),
    address,
    bounceable,
    messageTarget: message.addr.address,
    body,
    isIncomplete: !!order.stateInit || (body ? !isPlain : !!order.payload),
  };
}

/** Tokens are named however the order is written: the device knows only their plain transfer. */
function bodyOf({ payload }: LedgerOrder, { target, coins, token }: Gain): RecordDraft['body'] {
  if (!token) return payload?.type === 'jetton-transfer' ? null : ledgerOrderToPendingTransactionBody(payload);
  const { wallet, amount, transfer } = token;
  return ledgerOrderToPendingTransactionBody({
    type: 'jetton-transfer',
    amount,
    coins,
    jetton: { ...jettonOf(token), wallet },
    destination: target.address,
    bounceable: target.bounceable,
    forwardPayload: transfer?.forwardPayload ?? null,
  });
}
