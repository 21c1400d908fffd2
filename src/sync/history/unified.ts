import { abs } from '@/core/money/amounts';
import { parseAddress } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import type { PendingSolanaTransaction, PendingTransaction } from '../transfers/pendingRecords';
import type { TonTransaction } from './formatTransactions';
import type { JettonTransfer, SolanaTransaction, StoredTransaction } from './transactionRecords';

/** One entry of a list, whatever its origin. */
export interface Unified<Type extends string, Chain extends string, Data> {
  type: Type;
  network: Chain;
  /** Unique among the entries of its type and network. */
  id: string;
  /** Unix seconds; 0 when unknown. */
  time: number;
  status: 'success' | 'failed' | PendingTransaction['status'];
  data: Data;
}

type UnifiedTonTransaction = Unified<'blockchain', 'ton', TonTransaction>;
export type UnifiedJettonTransaction = Unified<'blockchain', 'ton', JettonTransfer>;
export type UnifiedSolanaTransaction = Unified<'blockchain', 'solana', SolanaTransaction>;
export type UnifiedPendingTransaction = Unified<'pending', 'ton', PendingTransaction>;
export type UnifiedPendingSolanaTransaction = Unified<'pending', 'solana', PendingSolanaTransaction>;

/** `type` and `network` tell them apart; a list knows whether its settled TON entries are jetton transfers. */
export type UnifiedTransaction =
  | UnifiedTonTransaction
  | UnifiedJettonTransaction
  | UnifiedSolanaTransaction
  | UnifiedPendingTransaction
  | UnifiedPendingSolanaTransaction;

/** The same record always gets the same wrapper, so that its row isn't drawn again. */
function wrapper<const Type extends string, const Chain extends string, Data extends object>(
  type: Type,
  network: Chain,
  header: (data: Data) => Pick<UnifiedTransaction, 'id' | 'time' | 'status'>,
) {
  const made = new WeakMap<Data, Unified<Type, Chain, Data>>();
  return (data: Data): Unified<Type, Chain, Data> => {
    if (!made.has(data)) made.set(data, { type, network, ...header(data), data });
    return made.get(data)!;
  };
}

export const createUnifiedTonTransaction = wrapper(
  'blockchain',
  'ton',
  ({ id, message, base, status }: TonTransaction) => ({
    id: `${id}${message?.key ?? ''}`,
    time: base.time,
    status,
  }),
);

export const createUnifiedJettonTransaction = wrapper('blockchain', 'ton', (transfer: JettonTransfer) => ({
  id: transfer.trace_id + transfer.transaction_lt,
  time: transfer.transaction_now,
  status: transfer.transaction_aborted ? 'failed' : 'success',
}));

export const createUnifiedSolanaTransaction = wrapper('blockchain', 'solana', (transaction: SolanaTransaction) => ({
  id: transaction.signature,
  time: transaction.timestamp,
  status: transaction.transactionError === null ? 'success' : 'failed',
}));

const pendingHeader = ({ id, time, status }: PendingTransaction | PendingSolanaTransaction) => ({ id, time, status });

export const createUnifiedPendingTonTransaction = wrapper<'pending', 'ton', PendingTransaction>(
  'pending',
  'ton',
  pendingHeader,
);

export const createUnifiedPendingSolanaTransaction = wrapper<'pending', 'solana', PendingSolanaTransaction>(
  'pending',
  'solana',
  pendingHeader,
);

/** The items that are older than all of these records. */
export function filterTransactionsBeforeEarliestPending<Item extends { time: number }>(
  items: Item[],
  pendings: readonly { time: number }[],
): Item[] {
  const earliest = Math.min(...pendings.map(({ time }) => time));
  return pendings.length === 0 ? items : items.filter(({ time }) => time < earliest);
}

/** Whether it is a record that the history alone shows. */
export const isPast = ({ data }: { data: object }): boolean => 'isPast' in data && !!data.isPast;

/** Of several records, those that still hide what is newer: it may be their own. */
export type Young = readonly Pick<UnifiedTransaction, 'time' | 'status'>[];

/**
 * One list of records and of what has settled, newest first. What is under way, or came to nothing, stands on top. What has
 * landed stands by its time, or yesterday's payment would come before "Today".
 */
export function joinRecords<Item extends Pick<UnifiedTransaction, 'time' | 'status' | 'data'>>(
  records: readonly Item[],
  settled: Item[],
  young: Young,
): Item[] {
  const isLanded = (record: Item) => record.status === 'sent' || isPast(record);
  const hiding = young.filter(({ status }) => status === 'pending');
  const rows = [...filterTransactionsBeforeEarliestPending(settled, hiding)];
  for (const record of records.filter(isLanded)) {
    const place = rows.findIndex(({ time }) => time <= record.time);
    rows.splice(place < 0 ? rows.length : place, 0, record);
  }
  return [...records.filter((record) => !isLanded(record)), ...rows];
}

const SIGNED_INTERNAL = 0x73696e74;

/** The sequence number of the wallet's own request, which in a gasless transfer comes from the relay. */
function requestSeqno({ parsed, inMessage, outMessagesCount }: StoredTransaction): number | null {
  if (parsed.kind === 'out') return parsed.seqno;
  if (!inMessage || outMessagesCount < 2) return null;
  try {
    const request = Cell.fromBase64(inMessage.body).beginParse();
    // The wallet's id and the expiry come first.
    return request.loadUint(32) === SIGNED_INTERNAL ? request.skip(64).loadUint(32) : null;
  } catch {
    return null;
  }
}

/**
 * Whether a record's row stands for this transaction. The history may know it a moment before the record does: until
 * then it is the one with the record's number. That says which row to show, not that money left.
 */
export const standsFor = (record: PendingTransaction, transaction: StoredTransaction): boolean =>
  record.lt === undefined
    ? (record.status === 'pending' || !!record.mayLand) && requestSeqno(transaction) === record.seqno
    : transaction.lt === `${record.lt}`;

/** The jetton wallet's transaction follows the owner's, so it is known by what it moves. */
export const fitsTransfer = ({ lt, body }: PendingTransaction, transfer: JettonTransfer): boolean =>
  lt !== undefined &&
  body?.type === 'token' &&
  BigInt(transfer.transaction_lt) > lt &&
  abs(transfer.amount) === body.amount &&
  !!parseAddress(transfer.destination)?.equals(body.target);

/**
 * As `standsFor`, for the traces of jetton transfers, newest first. Each record stands for the oldest one that fits: the same
 * payment may come from another phone.
 */
export function tracesOf(records: readonly PendingTransaction[], transfers: readonly JettonTransfer[]): Set<string> {
  const traces = new Set<string>();
  for (const record of records) {
    const own = transfers.findLast((one) => !traces.has(one.trace_id) && fitsTransfer(record, one));
    if (own) traces.add(own.trace_id);
  }
  return traces;
}
