import { equalBytes, fromBase64 } from './bytes';
import type { Cell } from './cell/Cell';
import type { AccountLiteInfo } from './client/answers';
import { HttpError } from './client/http';
import type { TonClient4 } from './client/TonClient4';
import type { Transaction } from './tlb/transaction';
import type { WalletContract } from './wallets/WalletContract';

const LOOK_MS = 2000;
const SLOW_LOOK_MS = 60_000;
const SLOW_AFTER_MS = 600_000;
const UNKNOWN_AFTER_MS = 30_000;
const LONGEST_RETRY_MS = 3000;
const REPEAT_MS = 10_000;
const POSTING_MS = 300_000;
/** Seconds by which a block must be past the expiry: the wallet's shard may be behind the masterchain. */
const EXPIRY_MARGIN = 30;
/** Blocks that a message needs to get from the relay to the wallet. */
const RELAY_BLOCKS = 2;

export interface Sent {
  status: 'sent';
  /** Messages that didn't leave. */
  missing: number;
  /** Of the wallet's transaction. Null for a destroyed account, of which nodes may name none. */
  lt: bigint | null;
}

export type NotSent =
  | { status: 'notSent'; reason: 'failed' | 'replaced' | 'expired' }
  | { status: 'notSent'; reason: 'refused'; refusal: string };

/** `block` is the one at which it was seen. */
export type FinalOutcome = (Sent | NotSent) & { block: number };

/** See `onLapsed`. */
export type Lapsed = { status: 'lapsed' };

/** `next` is whatever is learnt first. */
export type Outcome =
  FinalOutcome | { status: 'unknown'; final: Promise<FinalOutcome>; next: Promise<FinalOutcome | Lapsed> };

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
  destroys: boolean;
  /** The block at which `seqno` and `lastLt` were read. */
  block: number;
  lastLt: bigint;
  /** Unix seconds by the node's clock. */
  nodeTime: number;
  /** Milliseconds by the clock that is handed in. */
  signedAt: number;
}

export interface PostingClock {
  /** Milliseconds. */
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
  /** At the first acceptance. */
  onTaken?(): void;
  /** Once, for a transfer without expiry: it is posted no more, and a look after that found nothing. It can still land. */
  onLapsed?(): void;
}

export interface Posting {
  outcome: Promise<Outcome>;
  final: Promise<FinalOutcome>;
  lookNow(): void;
  /** Ends the work. The promises stay unanswered. */
  stop(): void;
}

/**
 * Posts a signed transfer until the chain shows what became of it. Neither a server's answer nor the sequence number
 * says that, only the wallet's transaction does. It never sees a key, so it can't pay twice.
 */
export function postTransfer(transfer: TransferToPost, options: PostingOptions): Posting {
  const { client, clock, newestBlock, deliver, wasPosted = false, onTaken, onLapsed } = options;
  const { wallet, seqno, expiry } = transfer;
  const ended = new AbortController();
  const { signal } = ended;
  /** A clock that was set back must not keep a transfer young for ever. */
  const age = () => Math.abs(clock.now() - transfer.signedAt);
  const postingTime = Math.min(POSTING_MS, ((expiry ?? Number.POSITIVE_INFINITY) - transfer.nodeTime) * 1000);

  /** `at` is a time of the node that isn't before the refusal. */
  let refused: { refusal: string; at?: number; provenAt?: number } | undefined;
  let expiredAt: number | undefined;
  /** Up to this transaction none has the body, and the sequence number is unused. */
  let searchedLt = transfer.lastLt;
  let pause = new AbortController();
  /** A destroyed wallet begins at number 0 again, so its first request would also sweep what arrives later. */
  const canRunTwice = transfer.destroys && expiry === null;
  let isSeenOpen = false;
  const lapse = Promise.withResolvers<Lapsed>();

  async function keepPosting(): Promise<void> {
    let isTaken = false;
    for (let isFirst = !wasPosted; !signal.aborted && (isFirst || age() < postingTime); isFirst = false) {
      if (canRunTwice && !isFirst && !isSeenOpen) {
        await clock.wait(LOOK_MS, signal);
        continue;
      }
      const answer = await deliver().catch(asRefusal);
      if (signal.aborted) return;
      isSeenOpen = false;
      if (isFirst && answer?.ok === false) {
        refused = { refusal: answer.error };
        return pause.abort();
      }
      if (answer?.ok && !isTaken) {
        isTaken = true;
        onTaken?.();
      }
      await clock.wait(answer?.ok ? REPEAT_MS : Math.round(clock.random() * LONGEST_RETRY_MS), signal);
    }
  }

  /** Only the stream tells when a block was made. The first that proves it is kept: a node that lags gets there too. */
  const firstBlockAfter = (time: number) => {
    const block = newestBlock();
    return block && block.lastUtime > time ? block.seqno : undefined;
  };

  /** Null when it found nothing. Raises when it proves nothing. */
  async function look(): Promise<FinalOutcome | null> {
    const refusedBefore = refused;
    const { last, now } = await client.getLastBlock();
    const block = last.seqno;
    if (block < transfer.block) throw new Error('The node is behind the signing');
    if (expiry !== null) expiredAt ??= firstBlockAfter(expiry + EXPIRY_MARGIN);
    if (refusedBefore) {
      refusedBefore.at ??= now;
      refusedBefore.provenAt ??= firstBlockAfter(refusedBefore.at);
    }

    const { account } = await client.getAccountLite(block, wallet.address);
    const newest = account.last && { lt: BigInt(account.last.lt), hash: fromBase64(account.last.hash) };
    const { found, isCutOff } = await search(client, transfer, newest, searchedLt);
    if (found?.outMessages.length) {
      const missing = Math.max(0, transfer.messageCount - found.outMessages.length);
      return { status: 'sent', missing, lt: found.lt, block };
    }
    // Money that arrives afterwards begins a new history on the address.
    if (transfer.destroys && (isGone(account) || isCutOff)) return { status: 'sent', missing: 0, lt: null, block };
    if (found) return { status: 'notSent', reason: 'failed', block };
    // Without a new transaction the number is what it was.
    if (newest && newest.lt > searchedLt) {
      const isPassed = (await wallet.getSeqno(client.providerAt(block, wallet.address))) > seqno;
      if (isPassed) return { status: 'notSent', reason: 'replaced', block };
      searchedLt = newest.lt;
    }
    if (expiredAt !== undefined && block >= expiredAt) return { status: 'notSent', reason: 'expired', block };
    if (refused?.provenAt !== undefined && block >= refused.provenAt + (transfer.viaRelay ? RELAY_BLOCKS : 0)) {
      return { status: 'notSent', reason: 'refused', refusal: refused.refusal, block };
    }
    return null;
  }

  async function keepLooking(settle: (outcome: FinalOutcome) => void): Promise<void> {
    const began = clock.now();
    let hasLapsed = false;
    if (!wasPosted) await clock.wait(LOOK_MS, pause.signal);
    while (!signal.aborted) {
      pause = new AbortController();
      const isOverdue = expiry === null && age() >= POSTING_MS;
      const outcome = await look().catch(() => undefined);
      if (signal.aborted) return;
      if (outcome) {
        ended.abort();
        return settle(outcome);
      }
      isSeenOpen = outcome === null;
      if (outcome === null && isOverdue && !hasLapsed) {
        hasLapsed = true;
        onLapsed?.();
        lapse.resolve({ status: 'lapsed' });
      }
      // An old transfer bars the way after a start too, until the stream has named a block.
      const isSlow = age() >= SLOW_AFTER_MS && clock.now() - began >= UNKNOWN_AFTER_MS;
      if (!pause.signal.aborted) await clock.wait(isSlow ? SLOW_LOOK_MS : LOOK_MS, pause.signal);
    }
  }

  void keepPosting();
  const final = new Promise<FinalOutcome>((resolve) => void keepLooking(resolve));
  const next = Promise.race([final, lapse.promise]);
  const outcome = new Promise<Outcome>((resolve) => {
    void final.then(resolve);
    void clock.wait(UNKNOWN_AFTER_MS, signal).then(() => signal.aborted || resolve({ status: 'unknown', final, next }));
  });
  return {
    outcome,
    final,
    lookNow: () => pause.abort(),
    stop() {
      ended.abort();
      pause.abort();
    },
  };
}

/** Null for a failure that leaves open whether the message was taken. */
function asRefusal(error: unknown): { ok: false; error: string } | null {
  if (!(error instanceof HttpError) || error.status === null) return null;
  const { status, body, message } = error;
  if (status < 400 || status > 499 || status === 408 || status === 429) return null;
  const said = typeof body === 'object' && body !== null && 'error' in body ? body.error : null;
  return { ok: false, error: typeof said === 'string' ? said : message };
}

/** It has no coins and no extra currency. */
export const isEmpty = ({ balance }: AccountLiteInfo['account']): boolean =>
  [balance.coins, ...Object.values(balance.currencies)].every((amount) => BigInt(amount) === 0n);

const isGone = (account: AccountLiteInfo['account']): boolean => account.state.type !== 'active' && isEmpty(account);

/**
 * Walks from the account's last transaction back to that of `untilLt`, and raises when a page leaves one out.
 * `isCutOff`: the history begins after that one, so the account was deleted in between.
 */
async function search(
  client: TonClient4,
  transfer: TransferToPost,
  last: { lt: bigint; hash: Uint8Array } | null,
  untilLt: bigint,
): Promise<{ found?: Transaction; isCutOff: boolean }> {
  let found: Transaction | undefined;
  let next = last;
  while (next && next.lt > untilLt) {
    const page = await client.getAccountTransactions(transfer.wallet.address, next.lt, next.hash);
    if (page.length === 0) throw new Error('The history ends too early');
    for (const { tx } of page) {
      if (next.lt <= untilLt) break;
      if (!equalBytes(tx.hash, next.hash)) throw new Error('The history has a gap');
      if (hasRun(tx, transfer)) {
        if (tx.outMessages.length > 0) return { found: tx, isCutOff: false };
        found = tx;
      }
      next = { lt: tx.prevTransactionLt, hash: tx.prevTransactionHash };
    }
  }
  return { found, isCutOff: next?.lt === 0n && untilLt > 0n };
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
