import { fromBnWithDecimals } from '@/core/money/amounts';
import type { StoredTransaction } from '@/sync/history/transactionRecords';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import { fromNano } from '@/ton/coins';
import { formatAmount, NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';

// Null: the fee isn't known.

export interface ShownFee {
  text: string;
  /** Null for a fee in tokens. */
  nanotons: bigint | null;
}

export function feeOfTransaction({ fees }: StoredTransaction): ShownFee | null {
  if (!fees) return null;
  const nanotons = BigInt(fees);
  return { text: `${formatAmount(fromNano(nanotons))} ${NATIVE_DISPLAY_SYMBOL}`, nanotons };
}

export function feeOfPending({ fees, body }: PendingTransaction): ShownFee | null {
  if (fees === 0n) return null;
  const { type, value } = typeof fees === 'bigint' ? { type: 'ton', value: fees } : fees;
  const text = formatAmount(fromNano(value));
  if (type === 'ton') return { text, nanotons: value };
  if (body?.type !== 'token' || body.jetton.decimals === null) return { text, nanotons: null };
  return { text: `${fromBnWithDecimals(value, body.jetton.decimals)} ${body.jetton.symbol}`, nanotons: null };
}
