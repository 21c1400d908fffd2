import { type Address, parseAddress } from '@/ton/address';
import { equalBytes } from '@/ton/bytes';
import { Cell } from '@/ton/cell/Cell';
import { LEAST_GAS, readJettonSpending } from '@/ton/contracts/jettonTransfer';
import type { TonTransaction } from './formatTransactions';
import type { SentTokens } from './sentTokens';
import type { StoredMessage, StoredTransaction } from './transactionRecords';

/** The positions of the messages that came to nothing, by the logical time of the transaction that sent them. */
export type Returned = ReadonlyMap<string, readonly number[]>;

/** What a refused message brings back after 32 set bits: the first ones of its body. */
const KEPT_BITS = 256;
/** Seconds. It comes back within minutes, and a long history is drawn often. */
const LONGEST_WAY = 86_400;

interface Refusal {
  time: number;
  by: Address;
  /** Nanotons that came back: never more than were sent. */
  coins: bigint;
  bitLength: number;
  start: Uint8Array;
}

/** What is read of a transaction. */
type Entry = Pick<StoredTransaction, 'lt' | 'time' | 'inMessage' | 'outMessages'> & {
  parsed: Pick<StoredTransaction['parsed'], 'resolvedAddress' | 'bounced'>;
};

function readRefusal({ time, parsed, inMessage }: Entry): Refusal | null {
  const by = parseAddress(parsed.resolvedAddress);
  if (!by || inMessage?.info.type !== 'internal') return null;
  try {
    const slice = Cell.fromBase64(inMessage.body).beginParse().skip(32);
    const bitLength = slice.remainingBits;
    return { time, by, coins: BigInt(inMessage.info.value), bitLength, start: slice.loadBits(bitLength) };
  } catch {
    return null;
  }
}

function isRefused({ info, body }: StoredMessage, { by, coins, bitLength, start }: Refusal): boolean {
  if (info.type !== 'internal' || !parseAddress(info.dest)?.equals(by)) return false;
  if (info.value && BigInt(info.value) < coins) return false;
  try {
    const cell = Cell.fromBase64(body);
    const kept = Math.min(cell.bitLength, KEPT_BITS);
    return kept === bitLength && equalBytes(cell.beginParse().loadBits(kept), start);
  } catch {
    return false;
  }
}

/** An order to a jetton wallet that had no gas for it. Mostly nothing comes back of such a one. */
function isStalled({ info, body }: StoredMessage): boolean {
  if (info.type !== 'internal' || !info.value || BigInt(info.value) >= LEAST_GAS) return false;
  try {
    return !!readJettonSpending(Cell.fromBase64(body));
  } catch {
    return false;
  }
}

/**
 * Each message that bounced has an entry of its own, and belongs to the newest older one that it can be of. `sentTokens` are
 * those that came back without one.
 */
export function findReturned(newestFirst: readonly Entry[], sentTokens: readonly SentTokens[] = []): Returned {
  const returned = new Map(sentTokens.map(({ lt, refused = [] }) => [lt, refused.map(({ index }) => index)]));
  const open: Refusal[] = [];
  for (const entry of newestFirst) {
    const refusal = entry.parsed.bounced ? readRefusal(entry) : null;
    if (refusal) open.push(refusal);
    while (open[0] && open[0].time - entry.time > LONGEST_WAY) open.shift();
    entry.outMessages.forEach((message, index) => {
      const fitting = open.filter((refusal) => isRefused(message, refusal));
      // A smaller one may be of another message.
      const [most] = fitting.sort((one, other) => Number(other.coins - one.coins));
      if (most) open.splice(open.indexOf(most), 1);
      else if (!isStalled(message)) return;
      returned.set(entry.lt, [...(returned.get(entry.lt) ?? []), index]);
    });
  }
  return returned;
}

const failed = new WeakMap<TonTransaction, TonTransaction>();

/**
 * Tokens that came back weren't sent, nor what they left over. REZA that did have an entry for each way, and both are true.
 * A batch as a whole has failed only if nothing of it has arrived.
 */
export function withOutcome(transaction: TonTransaction, returned: Returned): TonTransaction {
  const { item, lt, message, isBatch, outMessagesCount } = transaction;
  const cameBack = returned.get(lt) ?? [];
  const isOfTokens = item.kind === 'token' || message?.isRest;
  const hasFailed =
    isBatch && !message ? cameBack.length === outMessagesCount : isOfTokens && cameBack.includes(message?.index ?? 0);
  if (!hasFailed) return transaction;
  if (!failed.has(transaction)) failed.set(transaction, { ...transaction, status: 'failed' });
  return failed.get(transaction)!;
}
