import { toUrlSafe } from '@/ton/bytes';
import { addressKey } from '../cache/addressKey';
import type { PendingSolanaTransaction, PendingTransaction } from '../transfers/pendingRecords';
import { marksFor } from './acquaintances';
import { type FeedEntry, type JettonEntry, storedOf } from './feeds';
import { formatTransactions } from './formatTransactions';
import type { FormatContext } from './prepareMessages';
import { findReturned, withOutcome } from './returned';
import type { JettonTransfer, SolanaTransaction } from './transactionRecords';
import {
  createUnifiedJettonTransaction,
  createUnifiedPendingSolanaTransaction,
  createUnifiedPendingTonTransaction,
  createUnifiedSolanaTransaction,
  createUnifiedTonTransaction,
  joinRecords,
  standsFor,
  tracesOf,
  type UnifiedJettonTransaction,
  type UnifiedPendingSolanaTransaction,
  type UnifiedPendingTransaction,
  type UnifiedSolanaTransaction,
  type UnifiedTransaction,
  type Young,
} from './unified';

// A transfer has one row at any time: its record's for as long as the record stands, then the row of the history.

export type AccountItem = Exclude<UnifiedTransaction, UnifiedJettonTransaction>;
export type SolanaItem = UnifiedSolanaTransaction | UnifiedPendingSolanaTransaction;
export type JettonItem = UnifiedJettonTransaction | UnifiedPendingTransaction;

export function mergeAccountFeed(
  entries: readonly FeedEntry[],
  context: FormatContext,
  { ton, solana, young }: { ton: PendingTransaction[]; solana: PendingSolanaTransaction[]; young: Young },
  /** What `useIsImpostor` gives. */
  isImpostor: (key: string) => boolean,
  /** Empty without one. */
  solanaAddress = '',
): AccountItem[] {
  const stored = entries.flatMap(storedOf);
  const returned = findReturned(stored, context.sentTokens);
  const mark = marksFor(isImpostor, context);
  const markSolana = marksFor(isImpostor, { ...context, owner: solanaAddress });
  const settled = entries.flatMap(({ type, data }): AccountItem[] => {
    if (!data) return [];
    if (type === 'solana')
      return solana.some(({ id }) => id === data.signature) ? [] : [createUnifiedSolanaTransaction(markSolana(data))];
    if (ton.some((record) => standsFor(record, data))) return [];
    return formatTransactions([data], context).map((item) =>
      createUnifiedTonTransaction(withOutcome(mark(item), returned)),
    );
  });
  const rows = [...ton.map(createUnifiedPendingTonTransaction), ...solana.map(createUnifiedPendingSolanaTransaction)];
  return joinRecords(rows, settled, young);
}

/**
 * Anybody can tell the owner's jetton wallet that tokens come from whomever they like, the owner too. It refuses that, and has
 * the failure on record. Only what the owner sent to somebody else can truly fail.
 */
const isStaged = (transfer: JettonTransfer, { owner, network }: FormatContext): boolean =>
  transfer.transaction_aborted &&
  (addressKey(transfer.source, network) !== owner || addressKey(transfer.destination, network) === owner);

/** Gives the same object for the same transfer, so that its row isn't drawn again. */
function changed(changes: Partial<JettonTransfer>) {
  const made = new WeakMap<JettonTransfer, JettonTransfer>();
  return (transfer: JettonTransfer): JettonTransfer => {
    if (!made.has(transfer)) made.set(transfer, { ...transfer, ...changes });
    return made.get(transfer)!;
  };
}
const asFailed = changed({ transaction_aborted: true });
const asWayOut = changed({ isWayOut: true });

/** Whoever pays themselves has two entries for each payment. In one trace the older ones are the ways out. */
function findWaysOut(newestFirst: readonly JettonTransfer[], { network }: FormatContext): Set<JettonTransfer> {
  const toOneself = new Map<string, JettonTransfer[]>();
  for (const transfer of newestFirst) {
    if (addressKey(transfer.source, network) !== addressKey(transfer.destination, network)) continue;
    toOneself.set(transfer.trace_id, [...(toOneself.get(transfer.trace_id) ?? []), transfer]);
  }
  return new Set([...toOneself.values()].flatMap((ofTrace) => ofTrace.slice(Math.ceil(ofTrace.length / 2))));
}

/** The transfers that have truly been tried, and what became of them. */
export function readTransfers(entries: readonly JettonEntry[], context: FormatContext): JettonTransfer[] {
  const transfers = entries.flatMap(({ data }) => (data && !isStaged(data, context) ? data : []));
  const waysOut = findWaysOut(transfers, context);
  const refused = new Set(
    context.sentTokens?.flatMap((sent) => sent.refused ?? []).map(({ transferHash }) => transferHash),
  );
  return transfers.map((transfer) => {
    if (refused.has(toUrlSafe(transfer.transaction_hash))) return asFailed(transfer);
    return waysOut.has(transfer) ? asWayOut(transfer) : transfer;
  });
}

export function mergeJettonFeed(
  entries: readonly JettonEntry[],
  context: FormatContext,
  { records, young }: { records: PendingTransaction[]; young: Young },
  isImpostor: (key: string) => boolean,
): JettonItem[] {
  const { relay, network } = context;
  const transfers = readTransfers(entries, context);
  const mark = marksFor(isImpostor, context);
  const traces = tracesOf(records, transfers);
  const settled = transfers.flatMap((data) => {
    if (addressKey(data.destination, network) === relay || traces.has(data.trace_id)) return [];
    return [createUnifiedJettonTransaction(mark(data))];
  });
  return joinRecords<JettonItem>(records.map(createUnifiedPendingTonTransaction), settled, young);
}

export function mergeSolanaFeed(
  entries: readonly SolanaTransaction[],
  context: Pick<FormatContext, 'owner' | 'network'>,
  { records, young }: { records: PendingSolanaTransaction[]; young: Young },
  isImpostor: (key: string) => boolean,
): SolanaItem[] {
  const mark = marksFor(isImpostor, context);
  const settled = entries.filter(({ signature }) => !records.some(({ id }) => id === signature)).map(mark);
  const rows = records.map(createUnifiedPendingSolanaTransaction);
  return joinRecords<SolanaItem>(rows, settled.map(createUnifiedSolanaTransaction), young);
}
