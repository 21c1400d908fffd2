import type { PreparedMessage } from '@/sync/history/prepareMessages';
import type { StoredTransaction } from '@/sync/history/transactionRecords';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import { coinsText, unitsText } from '@/ui/format/amountTexts';

// Null: the fee isn't known.

export interface ShownFee {
  text: string;
  /** Null for a fee in tokens. */
  nanotons: bigint | null;
}

/** The chain's, or what a relay took for paying that. */
export function feeOfTransaction({ fees }: StoredTransaction, messages: readonly PreparedMessage[]): ShownFee | null {
  const relayed = messages.filter(({ type }) => type === 'relayed');
  // Whoever pays the relay alone pays somebody like any other.
  if (relayed.length > 0 && messages.length > 1) {
    const texts = relayed.map(({ tokens, jettonMaster }) => tokens !== null && unitsText(tokens, jettonMaster));
    return texts.includes(false) ? null : { text: texts.join(' + '), nanotons: null };
  }
  if (!fees) return null;
  const nanotons = BigInt(fees);
  return { text: coinsText(nanotons), nanotons };
}

export function feeOfPending({ fees, body }: PendingTransaction): ShownFee | null {
  if (fees === 0n) return null;
  const { type, value } = typeof fees === 'bigint' ? { type: 'ton', value: fees } : fees;
  if (type === 'ton') return { text: coinsText(value), nanotons: value };
  return { text: unitsText(value, body?.type === 'token' ? body.jetton : null), nanotons: null };
}
