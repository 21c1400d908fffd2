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

export function feeOfTransaction({ fees }: StoredTransaction): ShownFee | null {
  if (!fees) return null;
  const nanotons = BigInt(fees);
  return { text: coinsText(nanotons), nanotons };
}

/** What a relay took for paying the chain's fee. */
export function feeOfRelay(messages: readonly PreparedMessage[]): ShownFee | null {
  const texts = messages
    .filter(({ type }) => type === 'relayed')
    .map(({ tokens, jettonMaster }) => (tokens === null ? null : unitsText(tokens, jettonMaster)));
  return texts.includes(null) ? null : { text: texts.join(' + '), nanotons: null };
}

export function feeOfPending({ fees, body }: PendingTransaction): ShownFee | null {
  if (fees === 0n) return null;
  const { type, value } = typeof fees === 'bigint' ? { type: 'ton', value: fees } : fees;
  if (type === 'ton') return { text: coinsText(value), nanotons: value };
  return { text: unitsText(value, body?.type === 'token' ? body.jetton : null), nanotons: null };
}
