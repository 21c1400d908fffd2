import { z } from 'zod';
import type { BackoffClock } from '@/core/calls/backoff';
import { captureError } from '@/core/log';
import { type Network, networkName } from '@/core/network';
import { type KeyValueStore, readJson } from '@/core/stores/storage';
import { t } from '@/i18n/t';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';
import type { SolanaClients } from '@/sync/solana/solanaClients';
import { SigningRefused } from '@/sync/transfers/createOpenTransfers';
import type { SolanaTransferContent } from '@/sync/transfers/pendingRecords';
import { pendingSolanaTransactionsState } from '@/sync/transfers/pendingTransfers';
import type { TransferNews } from '@/sync/transfers/transferNews';
import { fromBase64, toBase64 } from '@/ton/bytes';
import { askEither, type FinalOutcome, lookAfter, sendSigned } from './sendSigned';
import type { SignedSolanaTransaction } from './signTransaction';
import { SendSolanaTransactionError, solanaErrorText } from './solanaErrors';
import type { SolanaNodes, StepOptions } from './withFallback';

const PREFIX = 'openSolanaTransfers/';
const LOOK_MS = 1500;
const SLOW_LOOK_MS = 6000;
const UNKNOWN_AFTER_MS = 30_000;
/** So many looks may find no node that can say. A silent one, or one that is behind, gets the time to come back. */
const MOST_UNCLEAR_LOOKS = 20;

const contentSchema = z.discriminatedUnion('type', [
  z.object({
    type: z.literal('tx'),
    tx: z.object({
      amount: z.codec(z.string().regex(/^\d+$/), z.bigint(), { decode: BigInt, encode: String }),
      token: z.object({ mint: z.string(), symbol: z.string(), decimals: z.number() }).nullable(),
      target: z.string(),
      comment: z.string().nullish(),
      sender: z.string().optional(),
      tokenAccount: z.string().nullish(),
    }),
  }),
  z.object({ type: z.literal('instructions'), instructions: z.array(z.custom<ParsedSolanaInstruction>()) }),
]);

const errorSchema = z.codec(z.string(), z.unknown(), {
  decode: (text) => new SendSolanaTransactionError(text),
  encode: solanaErrorText,
});
const outcomeSchema = z.discriminatedUnion('status', [
  z.object({ status: z.literal('sent') }),
  z.object({ status: z.literal('failed'), error: errorSchema, hasLanded: z.boolean().optional() }),
  z.object({ status: z.literal('unclear') }),
]);

const transferSchema = z.object({
  owner: z.string(),
  network: z.object({ isTestnet: z.boolean() }),
  signature: z.string(),
  /** Absent from what older versions have stored. */
  wire: z.codec(z.base64(), z.custom<Uint8Array>(), { decode: fromBase64, encode: toBase64 }).optional(),
  /** Without a slot, the transaction doesn't expire with this block hash. */
  lastBlockHash: z.object({ blockhash: z.string(), lastValidBlockHeight: z.number(), slot: z.number().optional() }),
  /** The slot after which it was signed, if not the slot of `lastBlockHash`. */
  since: z.number().optional(),
  /** Unix seconds. */
  time: z.number(),
  /** What its pending record shows. */
  content: contentSchema,
  /** What became of it, until the user has heard that. */
  unheard: outcomeSchema.optional(),
  /** The user may think it cancelled. */
  isDismissed: z.boolean().optional(),
});
type StoredTransfer = z.output<typeof transferSchema>;

export interface SolanaPostRequest
  extends Pick<StoredTransfer, 'owner' | 'network' | 'lastBlockHash' | 'since' | 'content'> {
  signed: SignedSolanaTransaction;
  options?: StepOptions;
  /** It may be out from now on. */
  onTaken?(): void;
  /** The user has closed its screen. They may think it cancelled, and pay again. */
  isDismissed?(): boolean;
}

export type SolanaTransferNews = TransferNews<SolanaTransferContent, FinalOutcome>;

export type PostOutcome = FinalOutcome | { status: 'unknown'; final: Promise<FinalOutcome> };

/** A stored transfer at work. */
interface Run extends Pick<SolanaPostRequest, 'isDismissed'> {
  transfer: StoredTransfer;
  isUnknown: boolean;
  hasRecord: boolean;
  /** Aborts when it is no longer open. */
  ending: AbortController;
  /** Fulfilled once its outcome is known, or known to be unknown. */
  settled: Promise<void>;
  settle(): void;
}

/** The outcome of a transfer that was dropped. */
const never = () => new Promise<never>(() => {});

interface TransfersHost {
  store: KeyValueStore;
  clock: BackoffClock & { now(): number };
  clients(network: Network): SolanaClients;
}

const walletKey = (owner: string, network: Network) => `${PREFIX}${networkName(network)}/${owner}`;

/** The app has one, `openSolanaTransfers`. Tests make their own; a second one over the same store is a restart. */
export function createOpenSolanaTransfers({ store, clock, clients }: TransfersHost) {
  /** One at most for each address and network. */
  const open = new Map<string, Run>();
  /** The signatures whose end is known: the same bytes can't run again. */
  const ended = new Set<string>();
  const unheard = new Map<StoredTransfer, SolanaTransferNews>();
  /** What of them hasn't been told. */
  let untold: SolanaTransferNews[] = [];
  let listener: ((news: SolanaTransferNews) => void) | undefined;
  let isStarted = false;

  const nodes = (network: Network): SolanaNodes => ({ ...clients(network), clock });

  function start(): void {
    if (isStarted) return;
    isStarted = true;
    for (const key of store.keys().filter((key) => key.startsWith(PREFIX))) {
      const transfer = readJson(store, key, transferSchema);
      if (!transfer) store.delete(key);
      else if (transfer.unheard) keepUnheard(transfer, transfer.unheard);
      else void follow(Object.assign(begin(transfer), { isUnknown: true, hasRecord: true }));
    }
  }

  const save = (transfer: StoredTransfer) =>
    store.set(placeOf(transfer), JSON.stringify(z.encode(transferSchema, transfer)));

  function forget(transfer: StoredTransfer): void {
    untold = untold.filter((news) => news !== unheard.get(transfer));
    unheard.delete(transfer);
    try {
      store.delete(placeOf(transfer));
    } catch (error) {
      captureError(error, 'openSolanaTransfers:forget');
    }
  }

  function begin(transfer: StoredTransfer, isDismissed?: () => boolean): Run {
    const { promise: settled, resolve: settle } = Promise.withResolvers<void>();
    const run = {
      transfer,
      isDismissed,
      isUnknown: false,
      hasRecord: false,
      ending: new AbortController(),
      settled,
      settle,
    };
    open.set(walletKey(transfer.owner, transfer.network), run);
    return run;
  }

  function end({ transfer, ending, settle }: Run): void {
    open.delete(walletKey(transfer.owner, transfer.network));
    ending.abort();
    settle();
  }

  /** Looks until the outcome is known. */
  async function follow(run: Run): Promise<FinalOutcome> {
    const { transfer, ending } = run;
    const { network, signature, wire, lastBlockHash, since = lastBlockHash.slot } = transfer;
    let unclearLooks = 0;
    let lifetime = lastBlockHash.slot === undefined ? null : lastBlockHash;
    for (let looks = 0; ; looks++) {
      const isEarly = looks * LOOK_MS < UNKNOWN_AFTER_MS;
      await clock.wait(isEarly ? LOOK_MS : SLOW_LOOK_MS, ending.signal);
      if (ending.signal.aborted) return never();
      // Nodes pass on what doesn't expire for as long as a block hash lives. So it is handed in no more after a while, nor by
      // a later run of the app, when it may be paid in another way. A new block hash serves as its clock.
      const isHandedIn = !run.isUnknown || lifetime === lastBlockHash;
      if (!isHandedIn) lifetime ??= await askEither(nodes(network), (client) => client.getLatestBlockhash());
      const seen = await lookAfter({ signature, wire: isHandedIn ? wire : undefined, lifetime, since }, nodes(network));
      if (ending.signal.aborted) return never();
      if (!seen || (seen.outcome.status === 'unclear' && ++unclearLooks < MOST_UNCLEAR_LOOKS)) continue;
      finish(run, seen.outcome);
      return seen.outcome;
    }
  }

  function finish(run: Run, outcome: FinalOutcome): void {
    const { transfer, isUnknown } = run;
    const isDismissed = run.isDismissed?.();
    end(run);
    showEnd(transfer, outcome);
    // Of a success, the screen that waits or the row that it has gone to says enough.
    if (outcome.status === 'sent' && !isUnknown && !isDismissed) {
      ended.add(transfer.signature);
      forget(transfer);
      return;
    }
    const news = { ...transfer, unheard: outcome, isDismissed };
    try {
      save(news);
    } catch (error) {
      // After a restart it is looked for again.
      captureError(error, 'openSolanaTransfers:finish');
    }
    keepUnheard(news, outcome);
    tellUntold();
  }

  function keepUnheard(transfer: StoredTransfer, outcome: FinalOutcome): void {
    const { signature, content: payment, isDismissed: isCorrection } = transfer;
    ended.add(signature);
    const news = { payment, outcome, isCorrection, heard: () => forget(transfer) };
    unheard.set(transfer, news);
    untold.push(news);
  }

  function tellUntold(): void {
    if (listener) for (const news of untold.splice(0)) listener(news);
  }

  return {
    nodes,

    /** Goes on with the stored transfers, and brings their records back. Call it at the start and after a reboot. */
    resume(): void {
      start();
      for (const { transfer, hasRecord } of open.values()) if (hasRecord) showRecord(transfer);
    },

    /**
     * Call it before a transaction gets its block hash. Waits for an open transfer, and raises `SigningRefused` if that
     * isn't confirmed in time: it may be the same payment.
     */
    async prepareSigning(owner: string, network: Network): Promise<void> {
      start();
      const key = walletKey(owner, network);
      for (let run = open.get(key); run; run = open.get(key)) {
        if (run.isUnknown || run.isDismissed?.()) throw new SigningRefused('earlierOpen');
        await run.settled;
      }
    },

    /**
     * Stores a signed transaction and sends it until its outcome is known, whatever becomes of the caller. A failure of one
     * that was taken is told by `listen`. Raises, with nothing sent, when it can't be stored or another is open.
     */
    async post({ signed, options, onTaken, isDismissed, ...known }: SolanaPostRequest): Promise<PostOutcome> {
      start();
      const { owner, network } = known;
      if (open.has(walletKey(owner, network))) throw new SigningRefused('earlierOpen');
      // Confirmed twice in one slot, an order is the same bytes: no second payment.
      if (ended.has(signed.signature)) {
        const error = new SendSolanaTransactionError(t('transfer.solana.error.duplicateTransaction'));
        return { status: 'failed', error };
      }
      const transfer: StoredTransfer = { ...known, ...signed, time: Math.floor(clock.now() / 1000) };
      save(transfer);
      const run = begin(transfer, isDismissed);
      const { signal } = run.ending;

      try {
        await sendSigned(signed, nodes(network), { ...options, signal });
      } catch (error) {
        if (signal.aborted) return never();
        end(run);
        forget(transfer);
        return { status: 'failed', error };
      }
      if (signal.aborted) return never();
      run.hasRecord = true;
      showRecord(transfer);
      onTaken?.();
      const final = follow(run);
      const overdue = clock.wait(UNKNOWN_AFTER_MS, signal).then((): PostOutcome | Promise<FinalOutcome> => {
        if (signal.aborted) return final;
        run.isUnknown = true;
        run.settle();
        return { status: 'unknown', final };
      });
      return Promise.race([final, overdue]);
    },

    /** Forgets the transfers of an address, on both networks. Their sending stops and reports nothing. */
    drop(owner: string): void {
      start();
      for (const isTestnet of [false, true]) {
        const run = open.get(walletKey(owner, { isTestnet }));
        if (!run) continue;
        end(run);
        forget(run.transfer);
      }
      for (const transfer of unheard.keys()) if (transfer.owner === owner) forget(transfer);
    },

    /**
     * Tells what became of each transfer that was unknown, and of each that failed after it was taken. One listens at a
     * time; news wait while nobody does.
     */
    listen(next: (news: SolanaTransferNews) => void): () => void {
      listener = next;
      tellUntold();
      return () => {
        if (listener === next) listener = undefined;
      };
    },
  };
}

export type OpenSolanaTransfers = ReturnType<typeof createOpenSolanaTransfers>;

/** Older versions had one place for each wallet. */
const placeOf = ({ owner, network, signature, wire }: StoredTransfer) =>
  walletKey(owner, network) + (wire ? `/${signature}` : '');

function showRecord({ owner, network, signature, lastBlockHash, time, content }: StoredTransfer): void {
  const record = { ...content, id: signature, time, status: 'pending', lastBlockHash } as const;
  pendingSolanaTransactionsState.register(owner, network, record);
}

/** The history may have taken the record over already. */
function showEnd({ owner, network, signature }: StoredTransfer, outcome: FinalOutcome): void {
  const end =
    outcome.status === 'sent'
      ? ({ status: 'sent' } as const)
      : ({ status: 'timed-out', hasFailed: outcome.status === 'failed' && outcome.hasLanded } as const);
  pendingSolanaTransactionsState.set(owner, network, (records) =>
    records.map((record) => (record.id === signature ? { ...record, ...end } : record)),
  );
}
