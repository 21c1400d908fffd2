import { equalBytes, fromBase64 } from './bytes';
import type { Cell } from './cell/Cell';
import { fetchAccountAt } from './client/accountAt';
import type { AccountLiteInfo } from './client/answers';
import { askUntilCurrent, isRefusal } from './client/http';
import type { TonClient4 } from './client/TonClient4';
import type { Transaction } from './tlb/transaction';
import type { WalletContract } from './wallets/WalletContract';

const LOOK_MS = 2000;
const SLOW_LOOK_MS = 60_000;
const SLOW_AFTER_MS = 600_000;
/** Looks that come quickly after a start, and at the expiry, however old the transfer is. */
const QUICK_LOOKS = 15;
const UNKNOWN_AFTER_MS = 30_000;
const LONGEST_RETRY_MS = 3000;
const REPEAT_MS = 10_000;
const POSTING_MS = 300_000;
/** Seconds by which a block must be past the expiry: the wallet's shard may be behind the masterchain. */
const EXPIRY_MARGIN = 30;
/** No node lags so many seconds. */
const LAG = 600;
/** Before a transfer expires, the chain makes fewer blocks. */
const LIFE_BLOCKS = 1000;
/** Blocks that a message needs to get from the relay to the wallet. */
const RELAY_BLOCKS = 2;

export interface Sent {
  status: 'sent';
  /** Messages that didn't leave. */
  missing: number;
  /** Of the wallet's transaction. */
  lt: bigint;
}

/** `overtaken`: one that was given up has used its number. */
export interface NotSent {
  status: 'notSent';
  reason: 'failed' | 'replaced' | 'overtaken' | 'expired';
}

/** What the chain has decided, seen at this block, and at this time of the node in Unix seconds. */
export type FinalOutcome = (Sent | NotSent) & { block: number; now: number };

/** It is posted no more, and a look after that found nothing. It can still land. */
export type GivenUp = { status: 'lapsed' } | { status: 'notSent'; reason: 'refused'; refusal: string };

/** A signed transfer, and how things stood when it was signed. */
export interface TransferToPost {
  wallet: Pick<WalletContract, 'address' | 'getSeqno'>;
  body: Cell;
  seqno: number;
  /** Unix seconds, as signed. */
  expiry: number | null;
  messageCount: number;
  /** The relay brings the body in an internal message. */
  viaRelay: boolean;
  /** The block at which `seqno` and `lastLt` were read. */
  block: number;
  lastLt: bigint;
  /** Unix seconds by the node's clock. */
  nodeTime: number;
  /** The same moment in milliseconds by the phone's. */
  signedAt: number;
}

export interface PostingClock {
  now(): number;
  random(): number;
  /** Ends after `milliseconds`, or at once when the signal aborts. */
  wait(milliseconds: number, signal?: AbortSignal): Promise<void>;
}

export interface StreamBlock {
  seqno: number;
  /** Unix seconds. */
  lastUtime: number;
}

export interface PostingOptions {
  client: TonClient4;
  clock: PostingClock;
  newestBlock(): StreamBlock | undefined;
  /** Posts the same bytes each time. Gives a relay's refusal; raises when it fails. */
  deliver(): Promise<{ ok: true } | { ok: false; error: string }>;
  /** It may be out already, so that no refusal proves anything. */
  wasPosted?: boolean;
  /** It is watched, and posted no more. */
  isGivenUp?: boolean;
  /** At the first acceptance. */
  onTaken?(): void;
  /** It takes longer than a user wants to wait. */
  onSlow?(): void;
  /** A refused one, and one without expiry that was posted for long enough. */
  onGivenUp?(word: GivenUp): void;
}

export interface Posting {
  /** For a transfer without expiry it comes only when the wallet has used its number. */
  final: Promise<FinalOutcome>;
  lookNow(): void;
  /** Ends the work. Nothing more is heard of it. */
  stop(): void;
}

/**
 * Posts a signed transfer until the chain shows what became of it. Neither a server's answer nor the sequence number
 * says that, only the wallet's transaction does. It never sees a key, so it can't pay twice.
 */
export function postTransfer(transfer: TransferToPost, options: PostingOptions): Posting {
  const { client, clock, newestBlock, deliver, wasPosted = false, isGivenUp = false, onGivenUp } = options;
  const { wallet, seqno, expiry, viaRelay } = transfer;
  const ended = new AbortController();
  const { signal } = ended;
  const postingTime = Math.min(POSTING_MS, ((expiry ?? Number.POSITIVE_INFINITY) - transfer.nodeTime) * 1000);

  /** Milliseconds that have passed for certain. */
  let waited = 0;
  /** Milliseconds by the node's clock, for the phone's may be set at any time, but no less than `waited`. */
  let age = 0;
  let born = wasPosted ? transfer.nodeTime : undefined;
  const timeRead = Promise.withResolvers<void>();
  /** `block` was the newest at the first look after it. */
  let refused: { refusal: string; block?: number } | undefined;
  let expiredAt = Number.POSITIVE_INFINITY;
  let looks = 0;
  /** Up to this transaction none has the body, and the sequence number is unused. */
  let searchedLt = transfer.lastLt;
  let pause = new AbortController();

  const post = () => deliver().catch(asRefusal);
  /** A server refuses what builds on a block that it lacks, such as the last payment's. So only a lasting refusal counts. */
  const postFirst = () =>
    viaRelay ? post() : askUntilCurrent(post, (answer) => answer?.ok !== false, clock.wait, signal);

  async function keepPosting(): Promise<void> {
    // An old one is posted only if it is young enough.
    if (wasPosted) await timeRead.promise;
    let isTaken = false;
    for (let isFirst = !wasPosted; !signal.aborted && (isFirst || age < postingTime); isFirst = false) {
      const answer = await (isFirst ? postFirst() : post());
      if (signal.aborted) return;
      if (isFirst && answer?.ok === false) {
        refused = { refusal: answer.error };
        return pause.abort();
      }
      if (answer?.ok && !isTaken) {
        isTaken = true;
        options.onTaken?.();
      }
      await clock.wait(answer?.ok ? REPEAT_MS : Math.round(clock.random() * LONGEST_RETRY_MS), signal);
    }
  }

  function noteTime(now: number): void {
    born ??= now;
    age = Math.max(age, (now - born) * 1000);
    timeRead.resolve();
  }

  /**
   * Stream and node have to agree that the time has come, or without the stream the node's clock and its blocks: whoever hears
   * too early that nothing was sent pays again. Both can lie, so the phone must have lived through that time, too, and the chain
   * must go on after that: until then it may have stood still. The lowest block that is known to be past the expiry is kept: a
   * node that lags gets there too.
   */
  function isExpired(block: number, now: number): boolean {
    const newest = newestBlock();
    const known = Math.max(newest?.seqno ?? 0, transfer.block);
    const end = expiry ?? Number.POSITIVE_INFINITY;
    const lived = Math.max(waited, clock.now() - transfer.signedAt) / 1000;
    const isOver =
      now > end + EXPIRY_MARGIN &&
      lived >= end - transfer.nodeTime &&
      ((newest && newest.lastUtime > end + EXPIRY_MARGIN) || (now > end + LAG && block > known + LIFE_BLOCKS));
    if (!isOver) return false;
    const before = expiredAt;
    if (before === Number.POSITIVE_INFINITY) looks = 0;
    expiredAt = Math.min(before, Math.max(block, newest?.seqno ?? 0));
    return block > before;
  }

  /** Null when it found nothing. Raises when it proves nothing. */
  async function look(): Promise<FinalOutcome | null> {
    const refusal = refused;
    const isOverdue = (expiry === null ? age : waited) >= POSTING_MS;
    const { last, now } = await client.getLastBlock();
    const block = last.seqno;
    noteTime(now);
    if (isBehind({ block, now }, { block: transfer.block, now: transfer.nodeTime }))
      throw new Error('The node is behind the signing');
    const hasExpired = isExpired(block, now);

    const { account } = await client.getAccountLite(block, wallet.address);
    const newest = account.last && { lt: BigInt(account.last.lt), hash: fromBase64(account.last.hash) };
    const found = await search(client, transfer, newest, searchedLt);
    if (found?.outMessages.length) {
      const missing = Math.max(0, transfer.messageCount - found.outMessages.length);
      return { status: 'sent', missing, lt: found.lt, block, now };
    }
    if (found) return { status: 'notSent', reason: 'failed', block, now };
    // Without a new transaction the number is what it was. On a chain that began anew they are older.
    const isNew = newest !== null && newest.lt !== searchedLt;
    // One wrong answer may have hidden that it is used, and no further transaction would come.
    const isPassed = (isNew || isOverdue) && (await wallet.getSeqno(client.providerAt(block, wallet.address))) > seqno;
    if (isPassed || hasExpired) {
      // An old answer would hide the transaction that has paid.
      const current = await fetchAccountAt(client, block, wallet.address);
      if (current.last?.lt !== account.last?.lt) throw new Error('The account is out of date');
      return { status: 'notSent', reason: isPassed ? 'replaced' : 'expired', block, now };
    }
    if (isNew) searchedLt = newest.lt;
    if (refusal && !signal.aborted) {
      refusal.block ??= block;
      if (block > refusal.block + (viaRelay ? RELAY_BLOCKS : 0))
        onGivenUp?.({ status: 'notSent', reason: 'refused', refusal: refusal.refusal });
    }
    // A server's wrong clock may have had it signed for years.
    const time = Math.max(now, newestBlock()?.lastUtime ?? 0);
    if (isOverdue && !signal.aborted && (expiry === null || expiry > time + LAG)) onGivenUp?.({ status: 'lapsed' });
    return null;
  }

  async function keepLooking(settle: (outcome: FinalOutcome) => void): Promise<void> {
    if (!wasPosted) await clock.wait(LOOK_MS, pause.signal);
    for (; !signal.aborted; looks++) {
      pause = new AbortController();
      const outcome = await look().catch(() => undefined);
      if (signal.aborted) return;
      if (outcome) {
        ended.abort();
        return settle(outcome);
      }
      const isSlow = age >= SLOW_AFTER_MS && looks >= QUICK_LOOKS;
      if (pause.signal.aborted) continue;
      const span = isSlow ? SLOW_LOOK_MS : LOOK_MS;
      await clock.wait(span, pause.signal);
      if (!pause.signal.aborted) waited += span;
      age = Math.max(age, waited);
    }
  }

  if (!isGivenUp) void keepPosting();
  void clock.wait(UNKNOWN_AFTER_MS, signal).then(() => signal.aborted || options.onSlow?.());
  return {
    final: new Promise((resolve) => void keepLooking(resolve)),
    lookNow: () => pause.abort(),
    stop() {
      ended.abort();
      pause.abort();
    },
  };
}

interface Moment {
  block: number;
  /** Unix seconds by the node's clock. */
  now: number;
}

/** A chain that began anew isn't behind, and one lie about a far block bars nothing for long. */
export const isBehind = (moment: Moment, seen: Moment): boolean =>
  moment.block < seen.block && Math.abs(moment.now - seen.now) < LAG;

/** Null for a failure that leaves open whether the message was taken. */
function asRefusal(error: unknown): { ok: false; error: string } | null {
  if (!isRefusal(error)) return null;
  const { body, message } = error;
  const said = typeof body === 'object' && body !== null && 'error' in body ? body.error : null;
  return { ok: false, error: typeof said === 'string' ? said : message };
}

/** It has no coins and no extra currency. */
export const isEmpty = ({ balance }: Pick<AccountLiteInfo['account'], 'balance'>): boolean =>
  [balance.coins, ...Object.values(balance.currencies)].every((amount) => BigInt(amount) === 0n);

/** Walks from the account's last transaction back to the transaction of `untilLt`, and raises when a page leaves one out. */
async function search(
  client: TonClient4,
  transfer: TransferToPost,
  last: { lt: bigint; hash: Uint8Array } | null,
  untilLt: bigint,
): Promise<Transaction | undefined> {
  let found: Transaction | undefined;
  let next = last;
  while (next && next.lt > untilLt) {
    const page = await client.getAccountTransactions(transfer.wallet.address, next.lt, next.hash);
    if (page.length === 0) throw new Error('The history ends too early');
    for (const { tx } of page) {
      if (next.lt <= untilLt) break;
      if (!equalBytes(tx.hash, next.hash) || !equalBytes(tx.address, transfer.wallet.address.hash))
        throw new Error('The history has a gap');
      if (hasRun(tx, transfer)) {
        if (tx.outMessages.length > 0) return tx;
        found = tx;
      }
      next = { lt: tx.prevTransactionLt, hash: tx.prevTransactionHash };
    }
  }
  return found;
}

/**
 * Anybody can send a wallet a copy of the body in an internal message, which it takes for a plain payment. And the one
 * out message of a relay's delivery that was aborted is the bounce.
 */
function hasRun({ inMessage, description }: Transaction, { body, viaRelay }: TransferToPost): boolean {
  if (!inMessage?.body.equals(body)) return false;
  if (!viaRelay) return inMessage.info.type === 'external-in';
  return inMessage.info.type === 'internal' && description.type === 'generic' && !description.aborted;
}
