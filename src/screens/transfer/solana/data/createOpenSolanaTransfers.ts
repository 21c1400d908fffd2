import { z } from 'zod';
import type { BackoffClock } from '@/core/calls/backoff';
import { captureError } from '@/core/log';
import { type Network, networkName } from '@/core/network';
import { type KeyValueStore, readJson } from '@/core/stores/storage';
import { t } from '@/i18n/t';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';
import type { SolanaClients } from '@/sync/solana/solanaClients';
import { SigningRefused } from '@/sync/transfers/createOpenTransfers';
import { lifeSchema, versioned } from '@/sync/transfers/lifeSchema';
import type { SolanaTransferContent } from '@/sync/transfers/pendingRecords';
import { pendingSolanaTransactionsState } from '@/sync/transfers/pendingTransfers';
import { hasEnded, isAwaited, isOver, isSettled, isWatched, rowOf } from '@/sync/transfers/transferLife';
import { createLives, type TransferNews } from '@/sync/transfers/transferNews';
import { fromBase64, toBase64 } from '@/ton/bytes';
import { askEither, type FinalOutcome, lookAfter, sendSigned } from './sendSigned';
import type { SignedSolanaTransaction } from './signTransaction';
import { SendSolanaTransactionError, solanaErrorText } from './solanaErrors';
import type { SolanaNodes, StepOptions } from './withFallback';

const PREFIX = 'openSolanaTransfers/';
const LOOK_MS = 1400;
const SLOW_LOOK_MS = 6000;
const UNKNOWN_AFTER_MS = 30_000;
/** So many looks may find no node that can say. A silent one, or one that is behind, gets the time to come back. */
const MOST_UNCLEAR_LOOKS = 20;
/** Before that, no node is asked whether it has expired: one that answers for another network says so at once. */
const EARLIEST_END = 5;
/** A block hash lives for a minute or two. If none calls it expired by then, its slot may be another network's. */
const LONGEST_LIFE_MS = 600_000;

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
  wire: z.codec(z.base64(), z.custom<Uint8Array>(), { decode: fromBase64, encode: toBase64 }),
  /** Without a slot, the transaction doesn't expire with this block hash. */
  lastBlockHash: z.object({ blockhash: z.string(), lastValidBlockHeight: z.number(), slot: z.number().optional() }),
  /** The slot after which it was signed, if not the slot of `lastBlockHash`. */
  since: z.number().optional(),
  /** Unix seconds. */
  time: z.number(),
  /** What its pending record shows. */
  content: contentSchema,
  life: lifeSchema(outcomeSchema),
});
type StoredTransfer = z.output<typeof transferSchema>;

export interface SolanaPostRequest
  extends Pick<StoredTransfer, 'owner' | 'network' | 'lastBlockHash' | 'since' | 'content'> {
  signed: SignedSolanaTransaction;
  /** Whom the user has chosen to pay: from now on they know them. */
  recipients: readonly string[];
  options?: StepOptions;
  /** Aborts when the user closes its screen. */
  dismissed?: AbortSignal;
  /** See `Life`. */
  isForPage?: boolean;
  /** It may be out from now on. */
  onTaken?(): void;
}

export type SolanaTransferNews = TransferNews<SolanaTransferContent, FinalOutcome>;

export type PostOutcome = FinalOutcome | { status: 'unknown'; final: Promise<FinalOutcome> };

/** A stored transfer in the running app. */
interface Transfer extends StoredTransfer {
  /** The work on it while it is open. */
  run?: Run;
}

interface Run {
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
  /** Of TON. It tells the time where the phone's clock is slow. */
  newestBlock(network: Network): { lastUtime: number } | undefined;
  clients(network: Network): SolanaClients;
  rememberPaid(addresses: readonly string[]): void;
}

/** The app has one, `openSolanaTransfers`. Tests make their own; a second one over the same store is a restart. */
export function createOpenSolanaTransfers({ store, clock, newestBlock, clients, rememberPaid }: TransfersHost) {
  /** All that are stored. */
  const transfers = new Set<Transfer>();
  /** The signatures whose end is known: the same bytes can't run again. */
  const ended = new Set<string>();
  let isStarted = false;
  const lives = createLives<Transfer, FinalOutcome, SolanaTransferNews>({
    save,
    showRow,
    newsOf: ({ content }, told) => ({ payment: content, ...told }),
  });

  const nodes = (network: Network): SolanaNodes => ({ ...clients(network), clock });

  function start(): void {
    if (isStarted) return;
    isStarted = true;
    for (const key of store.keys().filter((key) => key.startsWith(PREFIX))) {
      const transfer: Transfer | undefined = readJson(store, key, versioned(transferSchema));
      if (!transfer) {
        store.delete(key);
        continue;
      }
      transfers.add(transfer);
      if (hasEnded(transfer.life)) ended.add(transfer.signature);
      else void follow(transfer, begin(transfer));
      lives.tell(transfer);
    }
  }

  /** Where there is no room, rows of what has ended make it. */
  function write(transfer: Transfer): void {
    const text = JSON.stringify(z.encode(versioned(transferSchema), transfer));
    try {
      store.set(placeOf(transfer), text);
    } catch (error) {
      const settled = [...transfers].filter((one) => one !== transfer && isSettled(one.life));
      if (settled.length === 0) throw error;
      for (const one of settled) store.delete(placeOf(one));
      store.set(placeOf(transfer), text);
    }
    transfers.add(transfer);
  }

  function forget(transfer: Transfer): void {
    transfers.delete(transfer);
    try {
      store.delete(placeOf(transfer));
    } catch (error) {
      captureError(error, 'openSolanaTransfers:forget');
    }
  }

  function save(transfer: Transfer): void {
    if (isOver(transfer.life)) {
      forget(transfer);
      return;
    }
    try {
      write(transfer);
    } catch (error) {
      // After a restart it is looked for again.
      captureError(error, 'openSolanaTransfers:save');
    }
  }

  /** One at most for each address and network. */
  const openOne = (owner: string, { isTestnet }: Network) =>
    [...transfers].find((one) => one.run && one.owner === owner && one.network.isTestnet === isTestnet);

  function begin(transfer: Transfer): Run {
    const { promise: settled, resolve: settle } = Promise.withResolvers<void>();
    transfer.run = { ending: new AbortController(), settled, settle };
    return transfer.run;
  }

  function end(transfer: Transfer): void {
    transfer.run?.ending.abort();
    transfer.run?.settle();
    transfer.run = undefined;
  }

  /** Looks until the outcome is known. */
  async function follow(transfer: Transfer, { ending: { signal } }: Run): Promise<FinalOutcome> {
    const { network, signature, wire, lastBlockHash, since = lastBlockHash.slot } = transfer;
    let unclearLooks = 0;
    let lifetime = lastBlockHash.slot === undefined ? null : lastBlockHash;
    for (let looks = 0; ; looks++) {
      const isEarly = looks * LOOK_MS < UNKNOWN_AFTER_MS;
      await clock.wait(isEarly ? LOOK_MS : SLOW_LOOK_MS, signal);
      if (signal.aborted) return never();
      // Nodes pass on what doesn't expire for as long as a block hash lives. So it is handed in no more after a while, nor by
      // a later run of the app, when it may be paid in another way. A new block hash serves as its clock.
      const isHandedIn = isAwaited(transfer.life) || lifetime === lastBlockHash;
      if (!isHandedIn) lifetime ??= await askEither(nodes(network), (client) => client.getLatestBlockhash());
      const mayEnd = looks >= EARLIEST_END;
      const out = { signature, wire: isHandedIn ? wire : undefined, lifetime: mayEnd ? lifetime : null, since };
      const seen = await lookAfter(out, nodes(network));
      if (signal.aborted) return never();
      const isOld = clock.now() > transfer.time * 1000 + LONGEST_LIFE_MS;
      if (!seen && mayEnd && isOld && lifetime === lastBlockHash) lifetime = null;
      if (!seen || (seen.status === 'unclear' && ++unclearLooks < MOST_UNCLEAR_LOOKS)) continue;
      finish(transfer, seen);
      return seen;
    }
  }

  function finish(transfer: Transfer, outcome: FinalOutcome): void {
    end(transfer);
    ended.add(transfer.signature);
    lives.happen(transfer, {
      type: outcome.status === 'sent' ? 'landed' : 'failed',
      word: outcome,
      awaitsEntry: outcome.status !== 'failed',
    });
  }

  return {
    nodes,

    /** Goes on with the stored transfers, and brings their records back. Call it at the start and after a reboot. */
    resume(): void {
      start();
      for (const transfer of transfers) addRow(transfer, true);
    },

    /**
     * Call it before a transaction gets its block hash. Waits for an open transfer, and raises `SigningRefused` if that
     * isn't confirmed in time: it may be the same payment.
     */
    async prepareSigning(owner: string, network: Network): Promise<void> {
      start();
      for (let open = openOne(owner, network); open?.run; open = openOne(owner, network)) {
        if (!isWatched(open.life)) throw new SigningRefused('earlierOpen');
        await open.run.settled;
      }
    },

    /**
     * Stores a signed transaction and sends it until its outcome is known, whatever becomes of the caller. A failure of one
     * that was taken is told by `listen`. Raises, with nothing sent, when it can't be stored or another is open.
     */
    async post(request: SolanaPostRequest): Promise<PostOutcome> {
      start();
      const { signed, recipients, options, dismissed, isForPage, onTaken, ...known } = request;
      const { owner, network } = known;
      if (openOne(owner, network)) throw new SigningRefused('earlierOpen');
      // Confirmed twice in one slot, an order is the same bytes: no second payment.
      if (ended.has(signed.signature)) {
        const error = new SendSolanaTransactionError(t('transfer.solana.error.duplicateTransaction'));
        return { status: 'failed', error };
      }
      const transfer: Transfer = {
        ...known,
        ...signed,
        // The last payment was before that block.
        time: Math.max(Math.floor(clock.now() / 1000), newestBlock(known.network)?.lastUtime ?? 0),
        life: { stage: 'sending', isForPage },
      };
      write(transfer);
      rememberPaid(recipients);
      const run = begin(transfer);
      const { signal } = run.ending;
      lives.followScreen(transfer, dismissed);

      try {
        await sendSigned(signed, nodes(network), { ...options, signal });
      } catch (error) {
        if (signal.aborted) return never();
        end(transfer);
        lives.drop(transfer);
        // Behind a closed screen it has a row already.
        pendingSolanaTransactionsState.set(owner, network, (rows) => rows.filter(({ id }) => id !== signed.signature));
        return { status: 'failed', error };
      }
      if (signal.aborted) return never();
      lives.happen(transfer, { type: 'taken' });
      onTaken?.();
      const final = follow(transfer, run);
      const overdue = clock.wait(UNKNOWN_AFTER_MS, signal).then((): PostOutcome | Promise<FinalOutcome> => {
        if (signal.aborted) return final;
        lives.happen(transfer, { type: 'overdue' });
        run.settle();
        return { status: 'unknown', final };
      });
      return Promise.race([final, overdue]);
    },

    /** The history shows the transfer of this record, or never will. */
    setListed(id: string): void {
      for (const transfer of transfers) if (transfer.signature === id) lives.happen(transfer, { type: 'listed' });
    },

    /** Forgets the transfers of an address with their records, on both networks. Their sending stops and reports nothing. */
    drop(owner: string): void {
      start();
      for (const transfer of transfers) {
        if (transfer.owner !== owner) continue;
        end(transfer);
        lives.drop(transfer);
      }
      for (const isTestnet of [false, true]) pendingSolanaTransactionsState.set(owner, { isTestnet }, []);
    },

    /**
     * Tells what became of each transfer that was unknown, and of each that failed after it was taken. One listens at a
     * time; news wait while nobody does.
     */
    listen: lives.listen,
  };
}

export type OpenSolanaTransfers = ReturnType<typeof createOpenSolanaTransfers>;

const placeOf = ({ owner, network, signature }: StoredTransfer) =>
  `${PREFIX}${networkName(network)}/${owner}/${signature}`;

function stateOfRow({ life }: Transfer, isResumed?: boolean) {
  const row = rowOf(life, isResumed);
  // Once the user has read of a failure, its row stays as it is.
  return row && { ...row, ...(life.unread?.status === 'failed' && { hasFailed: life.unread.hasLanded }) };
}

function addRow(transfer: Transfer, isResumed?: boolean): void {
  const { owner, network, signature: id, lastBlockHash, time, content } = transfer;
  const row = stateOfRow(transfer, isResumed);
  if (row) pendingSolanaTransactionsState.register(owner, network, { ...content, ...row, id, time, lastBlockHash });
}

function showRow(transfer: Transfer): void {
  const { owner, network, signature } = transfer;
  const row = stateOfRow(transfer);
  if (row?.status === 'pending') addRow(transfer);
  // The history may have taken it over already.
  else if (row) pendingSolanaTransactionsState.change(owner, network, ({ id }) => id === signature, row);
}
