import type { PreparedMessage } from '@/sync/history/prepareMessages';
import type { StoredTransaction } from '@/sync/history/transactionRecords';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import type { Fee } from '@/ui/format/amountTexts';

/** The chain's fee, or the tokens that a relay took for paying it. Null while it isn't known. */
export function feeOfTransaction({ fees }: StoredTransaction, messages: readonly PreparedMessage[]): Fee | null {
  const relayed = messages.filter(({ type }) => type === 'relayed');
  // Whoever pays the relay alone pays somebody like any other.
  if (relayed.length > 0 && messages.length > 1) {
    const paid = relayed.flatMap(({ tokens, jettonMaster }) =>
      tokens === null ? [] : [{ amount: tokens, unit: jettonMaster }],
    );
    return paid.length === relayed.length ? paid : null;
  }
  return fees ? BigInt(fees) : null;
}

/** Null while the fee isn't known. */
export function feeOfPending({ fees, body }: PendingTransaction): Fee | null {
  if (typeof fees === 'bigint') return fees || null;
  const { type, value } = fees;
  return type === 'ton' ? value : [{ amount: value, unit: body?.type === 'token' ? body.jetton : null }];
}
