import { z } from 'zod';
import type { BackoffClock } from '@/core/calls/backoff';
import { captureError } from '@/core/log';
import { type Network, networkName } from '@/core/network';
import { type KeyValueStore, readJson } from '@/core/stores/storage';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';
import type { SolanaClients } from '@/sync/solana/solanaClients';
import { SigningRefused } from '@/sync/transfers/createOpenTransfers';
import type { PendingSolanaTransaction } from '@/sync/transfers/pendingRecords';
import { pendingSolanaTransactionsState } from '@/sync/transfers/pendingTransfers';
import type { TransferNews } from '@/sync/transfers/transferNews';
import { askEither, type FinalOutcome, lookForOutcome, sendSigned } from './sendSigned';
import type { SignedSolanaTransaction } from './signTransaction';
import type { SolanaNodes, StepOptions } from './withFallback';

const PREFIX = 'openSolanaTransfers/';
const LOOK_AGAIN_MS = 6000;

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

const transferSchema = z.object({
  owner: z.string(),
  network: z.object({ isTestnet: z.boolean() }),
  signature: z.string(),
  lastBlockHash: z.object({ blockhash: z.string(), lastValidBlockHeight: z.number() }),
  /** Unix seconds. */
  time: z.number(),
  /** What its pending record shows. */
  content: contentSchema,
});
type OpenTransfer = z.output<typeof transferSchema>;

export interface SolanaPostRequest extends Pick<OpenTransfer, 'owner' | 'network' | 'lastBlockHash' | 'content'> {
  signed: SignedSolanaTransaction;
  options?: StepOptions;
}

export type SolanaTransferNews = TransferNews<OpenTransfer['content'], FinalOutcome>;

export type PostOutcome = FinalOutcome | { status: 'unknown'; final: Promise<FinalOutcome> };

/** A stored transfer at work. */
interface Run {
  transfer: OpenTransfer;
  isUnknown: boolean;
  /** Aborts when it is no longer open. */
  ending: AbortController;
}

/** The outcome of a transfer that was dropped. */
const never = () => new Promise<never>(() => {});

interface Surroundings {
  store: KeyValueStore;
  clock: BackoffClock & { now(): number };
  clients(network: Network): SolanaClients;
}

/** One that begins by advancing a nonce carries the nonce in the place of a block hash, and no node calls it valid. */
const isDurable = ({ content }: OpenTransfer) =>
  content.type === 'instructions' && content.instructions[0]?.name === 'system-instruction-4';

const keyOf = (owner: string, network: Network) => `${PREFIX}${networkName(network)}/${owner}`;

/** The app has one, `openSolanaTransfers`. Tests make their own; a second one over the same store is a restart. */
export function createOpenSolanaTransfers({ store, clock, clients }: Surroundings) {
  /** One at most for each address and network. */
  const open = new Map<string, Run>();
  /** The signatures of all that this process has sent. */
  const posted = new Set<string>();
  let unheard: { owner: string; news: SolanaTransferNews }[] = [];
  let listener: ((news: SolanaTransferNews) => void) | undefined;
  let isStarted = false;

  const nodes = (network: Network): SolanaNodes => ({ ...clients(network), clock });

  function start(): void {
    if (isStarted) return;
    isStarted = true;
    for (const key of store.keys().filter((key) => key.startsWith(PREFIX))) {
      const transfer = readJson(store, key, transferSchema);
      if (transfer) void follow(begin(transfer));
      else store.delete(key);
    }
  }

  function begin(transfer: OpenTransfer): Run {
    const run = { transfer, isUnknown: false, ending: new AbortController() };
    open.set(keyOf(transfer.owner, transfer.network), run);
    return run;
  }

  function close(owner: string, network: Network): void {
    open.get(keyOf(owner, network))?.ending.abort();
    open.delete(keyOf(owner, network));
    try {
      store.delete(keyOf(owner, network));
    } catch (error) {
      captureError(error, 'openSolanaTransfers:close');
    }
  }

  /** Asks until the outcome is known. */
  async function follow(run: Run): Promise<FinalOutcome> {
    const { transfer } = run;
    const { signal } = run.ending;
    const { owner, network, signature, lastBlockHash } = transfer;
    run.isUnknown = true;
    showRecord(transfer, { isAwaited: true });
    let blockhash = isDurable(transfer) ? undefined : lastBlockHash.blockhash;
    for (;;) {
      await clock.wait(LOOK_AGAIN_MS, signal);
      if (signal.aborted) return never();
      // Nodes pass a durable transaction on for as long as a block hash lives, so a new one serves as its clock.
      blockhash ??= (await askEither(nodes(network), (client) => client.getLatestBlockhash()))?.blockhash;
      const outcome = await lookForOutcome({ signature, blockhash }, nodes(network));
      if (signal.aborted) return never();
      if (!outcome) continue;
      close(owner, network);
      endRecord(transfer, outcome);
      const news = { payment: transfer.content, outcome, heard() {} };
      if (listener) listener(news);
      else unheard.push({ owner, news });
      return outcome;
    }
  }

  /** Raises `SigningRefused` while the outcome of an earlier transfer isn't known: it may be the same payment. */
  function ensureNoneOpen(owner: string, network: Network): void {
    start();
    if (open.has(keyOf(owner, network))) throw new SigningRefused('earlierOpen');
  }

  return {
    nodes,
    ensureNoneOpen,

    /** Goes on with the stored transfers, and brings their records back. Call it at the start and after a reboot. */
    resume(): void {
      start();
      for (const { transfer, isUnknown } of open.values()) if (isUnknown) showRecord(transfer, { isAwaited: true });
    },

    /**
     * Stores a signed transaction, sends it, and registers its record unless it has failed. Raises, with nothing sent, when
     * it can't be stored or another is open.
     */
    async post({ signed, options, ...known }: SolanaPostRequest): Promise<PostOutcome> {
      const { owner, network } = known;
      ensureNoneOpen(owner, network);
      const seconds = () => Math.floor(clock.now() / 1000);
      const transfer: OpenTransfer = { ...known, signature: signed.signature, time: seconds() };
      store.set(keyOf(owner, network), JSON.stringify(z.encode(transferSchema, transfer)));
      const run = begin(transfer);
      const { signal } = run.ending;

      const isRepeat = posted.has(signed.signature);
      posted.add(signed.signature);
      const outcome = await sendSigned(signed, nodes(network), { ...options, signal, isRepeat });
      if (signal.aborted) return never();
      if (outcome.status === 'unknown') return { status: 'unknown', final: follow(run) };
      close(owner, network);
      // The attempts may have taken longer than a record stays pending.
      if (outcome.status === 'sent') showRecord({ ...transfer, time: seconds() });
      return outcome;
    },

    /** Forgets the transfers of an address, on both networks. Their sending stops and reports nothing. */
    drop(owner: string): void {
      for (const isTestnet of [false, true]) close(owner, { isTestnet });
      unheard = unheard.filter((one) => one.owner !== owner);
    },

    /** Tells what became of each transfer that was unknown. One listens at a time; news wait while nobody does. */
    listen(next: (news: SolanaTransferNews) => void): () => void {
      listener = next;
      for (const { news } of unheard.splice(0)) next(news);
      return () => {
        if (listener === next) listener = undefined;
      };
    },

    /** As if the process ended: what is stored stays. */
    stop(): void {
      for (const { ending } of open.values()) ending.abort();
    },
  };
}

export type OpenSolanaTransfers = ReturnType<typeof createOpenSolanaTransfers>;

function showRecord(
  { owner, network, signature, lastBlockHash, time, content }: OpenTransfer,
  state?: Pick<PendingSolanaTransaction, 'isAwaited'>,
): void {
  const record = { ...content, id: signature, time, status: 'pending', lastBlockHash, ...state } as const;
  pendingSolanaTransactionsState.register(owner, network, record);
}

/** The history may have taken the record over already. */
function endRecord({ owner, network, signature }: OpenTransfer, outcome: FinalOutcome): void {
  const end =
    outcome.status === 'sent'
      ? ({ status: 'sent' } as const)
      : ({ status: 'timed-out', hasFailed: outcome.hasLanded } as const);
  pendingSolanaTransactionsState.set(owner, network, (records) =>
    records.map((record) => (record.id === signature ? { ...record, ...end, isAwaited: false } : record)),
  );
}
