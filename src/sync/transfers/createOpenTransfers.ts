import { createBackoff } from '@/core/calls/backoff';
import { settleOnce } from '@/core/calls/settleOnce';
import { within } from '@/core/calls/within';
import { captureError, errorText, logger } from '@/core/log';
import type { Network } from '@/core/network';
import type { KeyValueStore } from '@/core/stores/storage';
import type { Address } from '@/ton/address';
import { toHex } from '@/ton/bytes';
import type { Cell } from '@/ton/cell/Cell';
import { type FinalOutcome, type GivenUp, type Posting, type PostingClock, postTransfer } from '@/ton/postTransfer';
import { seqnoInData, WalletContractV1R1 } from '@/ton/wallets/classic';
import { seqnoByGetMethod, type WalletContract } from '@/ton/wallets/WalletContract';
import { WalletContractV5 } from '@/ton/wallets/WalletContractV5';
import { addressKey } from '../cache/addressKey';
import type { fetchGaslessSend } from './gaslessRelay';
import type { PendingTransaction } from './pendingRecords';
import { pendingTransactionsState } from './pendingTransfers';
import { type ChainSources, isOutdated, readSigningState, type SigningState } from './signingState';
import {
  readStoredWallets,
  type StoredTransfer,
  type StoredWallet,
  storeWallet,
  type Word,
  walletKey,
} from './storedTransfers';
import { hasEnded, isAwaited, isOpen, isOver, isSettled, isWatched, rowOf } from './transferLife';
import { createLives, type TransferNews } from './transferNews';

const LOOK_AGAIN_MS = 2000;

/** What `prepareSigning` gives. */
export interface PreparedState extends SigningState {
  /** `landings` when it began. Whoever had the user confirm before that puts an own count here. */
  landings: number;
  /** Of the wallet that takes the same requests there, on testnet. */
  onMainnet: SigningState | null;
}

export interface SignedTransfer {
  wallet: WalletContract;
  /** The signed request, and the external message around it. */
  body: Cell;
  external: Cell;
  seqno: number;
  /** Unix seconds, as signed. Null when it never expires. */
  expiry: number | null;
  messageCount: number;
  viaRelay: boolean;
}

/** What a screen knows of a pending record. The rest follows from the transfer. */
export type RecordDraft = Pick<
  PendingTransaction,
  'fees' | 'amount' | 'address' | 'bounceable' | 'messageTarget' | 'body' | 'isIncomplete'
>;

export interface PostRequest {
  transfer: SignedTransfer;
  network: Network;
  /** What `prepareSigning` gave for this transfer. */
  state: PreparedState;
  record: RecordDraft;
  /** Whom the user has chosen to pay: from now on they know them. */
  recipients: readonly Address[];
  /** The record only names it in notices: the history shows nothing until the chain does. */
  isUnlisted?: boolean;
  /** Aborts when the user closes its screen. */
  dismissed?: AbortSignal;
  /** See `Life`. */
  isForPage?: boolean;
  /** A server has accepted it. That says nothing about the outcome. */
  onTaken?(): void;
}

/** What `post` answers. */
export type Outcome = (
  | (FinalOutcome & { final?: undefined })
  | (Extract<GivenUp, { reason: 'refused' }> & { final: Promise<FinalOutcome> })
  /** `next` is whatever is learnt first. */
  | { status: 'unknown'; final: Promise<FinalOutcome>; next: Promise<FinalOutcome | GivenUp> }
) & {
  /** The user has read it. Stands on what has to be read, and is told again after the next start otherwise. */
  heard?(): void;
};

/** One that was damaged on the device may lack the record to be named by. */
export interface TonTransferNews extends TransferNews<RecordDraft | undefined, Word> {
  address: Address;
  network: Network;
  transfer: Pick<SignedTransfer, 'external' | 'messageCount' | 'viaRelay'>;
}

/** Nothing was sent. */
export class SigningRefused extends Error {
  constructor(
    /**
     * `earlierOpen`: an earlier transfer isn't confirmed. `overtaken`: one that the user didn't know to be sent has just gone
     * through, and may be the same payment. `outdated`: it was agreed to or signed too long ago. `wentThrough`: this bill is
     * paid already. `changed`: it asks for something else by now, or for nothing. `alsoOnMainnet`: anybody could send the real
     * coins with it.
     */
    readonly reason: 'earlierOpen' | 'overtaken' | 'outdated' | 'wentThrough' | 'changed' | 'alsoOnMainnet',
  ) {
    super(`Signing refused: ${reason}`);
    this.name = 'SigningRefused';
  }
}

export interface TransfersHost extends ChainSources {
  store: KeyValueStore;
  clock: PostingClock;
  sendToRelay: typeof fetchGaslessSend;
  rememberPaid(addresses: readonly string[]): void;
  /** Hears of the transaction that has sent a transfer. */
  onSent?(wallet: Address, network: Network, lt: bigint): void;
}

/** A stored transfer in the running app. */
interface Transfer extends StoredTransfer {
  wallet: Wallet;
  /** The work on it, until the chain has decided. */
  run?: Run;
}

interface Wallet extends StoredWallet {
  transfers: Transfer[];
  /** Of `landings`, the wallet's last. */
  lastLanding: number;
}

interface Run {
  posting: Posting;
  settle(outcome: FinalOutcome & Pick<Outcome, 'heard'>): void;
  /** Both are fulfilled once store and record are up to date. */
  outcome: Promise<Outcome>;
  final: Promise<FinalOutcome>;
}

/** The app has one, `openTransfers`. Tests make their own; a second one over the same store is a restart. */
export function createOpenTransfers(host: TransfersHost) {
  const { store, clock, client, newestBlock, sendToRelay, rememberPaid } = host;
  const wallets = new Map<string, Wallet>();
  /** How many have landed whose success was news to the user. */
  let landings = 0;
  let isStarted = false;
  const retry = createBackoff({ clock, onError: (name, error) => logger(name).warn(errorText(error)) });
  const lives = createLives<Transfer, Word, TonTransferNews>({
    save,
    showRow,
    newsOf: (transfer, told) => {
      const { wallet, record, run } = transfer;
      const { address, network } = wallet;
      return { address, network, transfer, payment: record, final: run?.final, ...told };
    },
    isAnswer: (word, before) => isAwaited(before) && (word.status !== 'sent' || word.missing > 0),
  });

  function start(): void {
    if (isStarted) return;
    isStarted = true;
    for (const { address, network, lastSeen, transfers } of readStoredWallets(store)) {
      const wallet = Object.assign(walletOf(address, network), { lastSeen });
      wallet.transfers = transfers.map((transfer) => ({ ...transfer, wallet }));
      for (const transfer of wallet.transfers) {
        if (!hasEnded(transfer.life)) run(transfer);
        lives.tell(transfer);
      }
    }
  }

  function walletOf(address: Address, { isTestnet }: Network): Wallet {
    start();
    const key = walletKey(address, { isTestnet });
    const wallet = wallets.get(key) ?? { address, network: { isTestnet }, transfers: [], lastLanding: 0 };
    wallets.set(key, wallet);
    return wallet;
  }

  /** Where there is no room, rows of what has ended make it, whichever wallet has sent that. */
  function write(wallet: StoredWallet): void {
    try {
      storeWallet(store, wallet);
    } catch (error) {
      const own = walletKey(wallet.address, wallet.network);
      const others = [...wallets].flatMap(([key, other]) => (key === own ? [] : other));
      const withRows = [...others, wallet].filter(({ transfers }) => transfers.some(isOnlyShown));
      if (withRows.length === 0) throw error;
      // The others first: this one may have grown.
      for (const one of new Set([...withRows, wallet])) {
        storeWallet(store, { ...one, transfers: one.transfers.filter((transfer) => !isOnlyShown(transfer)) });
      }
    }
  }

  /** What was stored before is still true enough to go on from, so a full device stops nothing. */
  function save(transfer: Transfer): void {
    const { wallet } = transfer;
    // The wallet may be forgotten by now.
    if (!wallet.transfers.includes(transfer)) return;
    wallet.transfers = wallet.transfers.filter(({ life }) => !isOver(life));
    try {
      write(wallet);
    } catch (error) {
      captureError(error, 'openTransfers:save');
    }
  }

  function run(transfer: Transfer, onTaken?: () => void): Run {
    const { address, network } = transfer.wallet;
    const boc = transfer.external.toBoc();
    const tellTaken = settleOnce(onTaken);
    const getSeqno = transfer.hasSeqnoInData ? seqnoInData : seqnoByGetMethod;
    const { promise: final, resolve: settle } = Promise.withResolvers<FinalOutcome & Pick<Outcome, 'heard'>>();
    const { promise: outcome, resolve: answer } = Promise.withResolvers<Outcome>();
    const { promise: givenUp, resolve: giveUp } = Promise.withResolvers<GivenUp>();

    function onSlow(): void {
      lives.happen(transfer, { type: 'overdue' });
      answer({ status: 'unknown', final, next: Promise.race([final, givenUp]) });
    }

    const posting = postTransfer(
      { ...transfer, wallet: { address, getSeqno } },
      {
        client: client(network),
        clock,
        newestBlock: () => newestBlock(network),
        wasPosted: transfer.life.stage !== 'sending',
        isGivenUp: transfer.life.stage === 'givenUp',
        async deliver() {
          if (transfer.viaRelay) {
            return sendToRelay({ wallet_public_key: toHex(transfer.publicKey), boc: toHex(boc) }, network.isTestnet);
          }
          await client(network).sendMessage(boc);
          return { ok: true };
        },
        onTaken() {
          lives.happen(transfer, { type: 'taken' });
          tellTaken();
        },
        onSlow,
        onGivenUp(word) {
          // After a phone's sleep this may come before it was slow.
          if (word.status === 'lapsed') onSlow();
          const heard = lives.happen(transfer, { type: 'givenUp', word });
          giveUp(word);
          if (word.status !== 'lapsed') answer({ ...word, final, heard });
        },
      },
    );
    void final.then(answer);
    void posting.final.then(async (seen) => {
      const isReplaced = seen.status === 'notSent' && seen.reason === 'replaced';
      if (isReplaced && transfer.life.stage !== 'givenUp') await endsOfGivenUp(transfer.wallet);
      finish(transfer, seen);
    });
    transfer.run = { posting, settle, outcome, final };
    return transfer.run;
  }

  /** One of them may be what has used a number. */
  async function endsOfGivenUp({ transfers }: Wallet): Promise<void> {
    const watched = transfers.flatMap(({ life, run }) => (life.stage === 'givenUp' && run) || []);
    for (const { posting } of watched) posting.lookNow();
    await Promise.all(watched.map(({ final }) => final));
  }

  function finish(transfer: Transfer, outcome: FinalOutcome): void {
    const { wallet } = transfer;
    const { block, now } = outcome;
    const isExpected = isWatched(transfer.life);
    const running = end(transfer);
    if (!running) return;
    if (!wallet.lastSeen || wallet.lastSeen.block < block) wallet.lastSeen = { block, now };
    const isSent = outcome.status === 'sent';
    if (isSent) {
      transfer.lt = outcome.lt;
      transfer.missing = outcome.missing;
    }
    const awaitsEntry = !!transfer.record && !transfer.isUnlisted;
    const heard = lives.happen(
      transfer,
      isSent
        ? { type: 'landed', word: outcome, awaitsEntry, isIncomplete: outcome.missing > 0 }
        : { type: 'failed', word: outcome },
    );
    running.settle({ ...outcome, heard });
    if (isSent) host.onSent?.(wallet.address, wallet.network, outcome.lt);
    if (!isSent || isExpected) return;

    wallet.lastLanding = ++landings;
    for (const other of wallet.transfers) {
      if (other.seqno === transfer.seqno) finish(other, { status: 'notSent', reason: 'overtaken', block, now });
    }
  }

  function end(transfer: Transfer): Run | undefined {
    const { run } = transfer;
    run?.posting.stop();
    transfer.run = undefined;
    return run;
  }

  function forget({ address, network, transfers }: Wallet): void {
    for (const transfer of transfers.splice(0)) {
      end(transfer);
      lives.drop(transfer);
    }
    pendingTransactionsState.set(address, network, []);
    wallets.delete(walletKey(address, network));
    store.delete(walletKey(address, network));
  }

  const openOne = ({ transfers }: Wallet) => transfers.find(({ life }) => isOpen(life));

  /** Whoever began to pay before it landed may be paying the same again. */
  function refuseIfLanded({ lastLanding }: Wallet, since: number): void {
    if (lastLanding > since) throw new SigningRefused('overtaken');
  }

  /** Up to V4 a wallet has one address for both networks, and its requests name neither. */
  async function readOnMainnet(contract: WalletContract, { isTestnet }: Network): Promise<SigningState | null> {
    if (!isTestnet || contract instanceof WalletContractV5) return null;
    return readSigningState(contract, walletOf(contract.address, { isTestnet: false }), host);
  }

  /** Anybody could post it there, once its number is due, and real coins would leave. */
  const mayRunOnMainnet = ({ seqno, expiry }: SignedTransfer, { onMainnet: real }: PreparedState) =>
    !!real && (expiry === null ? real.seqno <= seqno : real.seqno === seqno && real.balance > 0n);

  return {
    /**
     * Goes on with the stored transfers, and brings their records back. Call it at the start and after a reboot. `onEnd`
     * hears what becomes of each, news or not.
     */
    resume(onEnd?: (transfer: Pick<SignedTransfer, 'external'>, isSent: boolean) => void): void {
      start();
      for (const wallet of wallets.values()) {
        for (const transfer of wallet.transfers) {
          void transfer.run?.final.then(({ status }) => onEnd?.(transfer, status === 'sent'));
          addRow(transfer, true);
        }
      }
    },

    /** Of transfers that the user didn't know to be sent. One that comes after a confirmation may be the same payment. */
    landings: () => landings,

    /**
     * What to sign the wallet's next transfer with. Waits for an open one first, and reads until it gets an answer or
     * the signal aborts. Raises `SigningRefused`, or the signal's reason.
     */
    async prepareSigning(contract: WalletContract, network: Network, signal?: AbortSignal): Promise<PreparedState> {
      const wallet = walletOf(contract.address, network);
      for (const since = landings; ; ) {
        signal?.throwIfAborted();
        refuseIfLanded(wallet, since);
        const open = openOne(wallet);
        if (open?.run) {
          open.run.posting.lookNow();
          if (!isWatched(open.life)) throw new SigningRefused('earlierOpen');
          await unlessAborted(open.run.outcome, signal);
          continue;
        }
        // What the user sees by now must count. A stream that was wrong names a lower block soon.
        const known = () => newestBlock(network)?.seqno ?? 0;
        const seen = known();
        const read = () =>
          Promise.all([
            readSigningState(contract, wallet, host, Math.min(seen, known())),
            readOnMainnet(contract, network),
          ]);
        const [state, onMainnet] = await retry('prepareSigning', read, { signal });
        signal?.throwIfAborted();
        refuseIfLanded(wallet, since);
        if (openOne(wallet) || isOutdated(state, wallet)) continue;

        // The number of one that was given up is used: whether by that one must be known before the user pays again. Where a
        // server had named a later number for it, this payment would make it due: it has to expire first.
        const mayLandToo = ({ seqno, expiry }: Transfer) =>
          seqno < state.seqno || (seqno > state.seqno && expiry !== null);
        const running = wallet.transfers.find((transfer) => transfer.run && mayLandToo(transfer))?.run;
        if (!running) return { ...state, landings: since, onMainnet };
        running.posting.lookNow();
        await unlessAborted(within(LOOK_AGAIN_MS, running.final, clock), signal);
      }
    },

    /**
     * Stores a signed transfer and posts it until its outcome is known, whatever becomes of the caller. Raises, with
     * nothing posted, when it can't be stored, and `SigningRefused` when another came between `prepareSigning` and this.
     */
    async post({
      transfer: signed,
      network,
      state,
      record,
      recipients,
      isUnlisted,
      onTaken,
      dismissed,
      isForPage,
    }: PostRequest): Promise<Outcome> {
      const { wallet: contract, ...fields } = signed;
      const wallet = walletOf(contract.address, network);
      refuseIfLanded(wallet, state.landings);
      if (openOne(wallet)) throw new SigningRefused('earlierOpen');
      if (isOutdated(state, wallet)) throw new SigningRefused('outdated');
      if (mayRunOnMainnet(signed, state)) throw new SigningRefused('alsoOnMainnet');
      // Signed twice, a request without expiry is the same bytes: one payment, and both callers hear what becomes of it.
      const twin = wallet.transfers.find((other) => other.run && other.body.equals(signed.body));

      const transfer: Transfer = {
        publicKey: contract.publicKey,
        hasSeqnoInData: contract instanceof WalletContractV1R1,
        ...fields,
        record,
        isUnlisted,
        block: state.block,
        lastLt: state.lastLt,
        nodeTime: state.now,
        signedAt: clock.now(),
        life: { stage: 'sending', isForPage },
        wallet,
      };
      const transfers = [...wallet.transfers.filter((other) => other !== twin), transfer];
      write({ ...wallet, transfers });
      wallet.transfers = transfers;
      rememberPaid(recipients.map((address) => addressKey(address, network)));
      const earlier = twin && end(twin);
      const running = run(transfer, onTaken);
      lives.followScreen(transfer, dismissed);
      if (earlier) void running.final.then(earlier.settle);
      return running.outcome;
    },

    /** Something suggests that the wallet's transfer has landed. */
    lookNow(address: Address, network: Network): void {
      for (const { run } of walletOf(address, network).transfers) run?.posting.lookNow();
    },

    /** The history shows the transfer of this record, or never will. */
    setListed(id: string): void {
      for (const transfer of [...wallets.values()].flatMap(({ transfers }) => transfers)) {
        if (idOf(transfer) === id) lives.happen(transfer, { type: 'listed' });
      }
    },

    /** Forgets the transfers of an address with their records, on both networks. Their posting stops and reports nothing. */
    drop(address: Address): void {
      for (const isTestnet of [false, true]) forget(walletOf(address, { isTestnet }));
    },

    /** The same for every address, also of hardware wallets that have left the device. */
    dropAll(): void {
      start();
      for (const wallet of [...wallets.values()]) forget(wallet);
    },

    listen: lives.listen,
  };
}

export type OpenTransfers = ReturnType<typeof createOpenTransfers>;

const isOnlyShown = ({ life }: StoredTransfer) => isSettled(life);

const idOf = ({ external }: Transfer) => toHex(external.hash());

function addRow(transfer: Transfer, isResumed?: boolean): void {
  const { wallet, record, isUnlisted, seqno, block, nodeTime, signedAt, external, lt, messageCount, missing, life } =
    transfer;
  const row = rowOf(life, isResumed);
  if (!row || !record || isUnlisted) return;
  pendingTransactionsState.register(wallet.address, wallet.network, {
    ...record,
    ...row,
    id: idOf(transfer),
    seqno,
    blockSeqno: block,
    // The last payment is in that block or an earlier one, also where the phone's clock is slow.
    time: Math.max(Math.floor(signedAt / 1000), nodeTime + 1),
    hash: external.hash(),
    lt,
    messageCount,
    missing,
  });
}

/** What comes to nothing adds no row. */
function showRow(transfer: Transfer): void {
  const { wallet, life } = transfer;
  const row = rowOf(life);
  const own = idOf(transfer);
  if (row?.status !== 'timed-out') addRow(transfer);
  else pendingTransactionsState.change(wallet.address, wallet.network, ({ id }) => id === own, row);
}

function unlessAborted(work: Promise<unknown>, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const done = () => {
      signal?.removeEventListener('abort', done);
      resolve();
    };
    signal?.addEventListener('abort', done);
    void work.then(done);
  });
}
