import { createBackoff } from '@/core/calls/backoff';
import { settleOnce } from '@/core/calls/settleOnce';
import { captureError, errorText, logger } from '@/core/log';
import type { Network } from '@/core/network';
import type { KeyValueStore } from '@/core/stores/storage';
import type { Address } from '@/ton/address';
import { equalBytes, toHex } from '@/ton/bytes';
import type { Cell } from '@/ton/cell/Cell';
import type { TonClient4 } from '@/ton/client/TonClient4';
import {
  type FinalOutcome,
  type GivenUp,
  LAG,
  type Posting,
  type PostingClock,
  postTransfer,
  type StreamBlock,
} from '@/ton/postTransfer';
import { seqnoInData, WalletContractV1R1 } from '@/ton/wallets/classic';
import { seqnoByGetMethod, type WalletContract } from '@/ton/wallets/WalletContract';
import { WalletContractV5 } from '@/ton/wallets/WalletContractV5';
import { type WalletState, walletState } from '@/ton/wallets/walletState';
import type { fetchGaslessSend } from './gaslessRelay';
import type { PendingTransaction, PendingTransactionStatus } from './pendingRecords';
import { pendingTransactionsState } from './pendingTransfers';
import { readStoredWallets, type StoredTransfer, type StoredWallet, storeWallet, walletKey } from './storedTransfers';
import type { TransferNews } from './transferNews';

const LOOK_AGAIN_MS = 2000;

export interface SigningState extends WalletState {
  block: number;
  /** Unix seconds by the node's clock. */
  now: number;
}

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
  /** The record only names it in notices: the history shows nothing until the chain does. */
  isUnlisted?: boolean;
  /** A server has accepted it. That says nothing about the outcome. */
  onTaken?(): void;
  /** The user has closed its screen. They may think it cancelled, and pay again. */
  isDismissed?(): boolean;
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

/** What an older version has stored may lack the record to be named by. */
export interface TonTransferNews extends TransferNews<RecordDraft | undefined, FinalOutcome | GivenUp> {
  address: Address;
  network: Network;
  transfer: Pick<SignedTransfer, 'external' | 'messageCount' | 'viaRelay'>;
}

/** Nothing was sent. */
export class SigningRefused extends Error {
  constructor(
    /**
     * `earlierOpen`: an earlier transfer isn't confirmed. `overtaken`: one that the user didn't know to be sent has just gone
     * through, and may be the same payment. `outdated`: it was signed too long ago. `wentThrough`: this bill is paid already.
     * `changed`: it asks for something else by now, or for nothing. `alsoOnMainnet`: anybody could send the real coins with it.
     */
    readonly reason: 'earlierOpen' | 'overtaken' | 'outdated' | 'wentThrough' | 'changed' | 'alsoOnMainnet',
  ) {
    super(`Signing refused: ${reason}`);
    this.name = 'SigningRefused';
  }
}

export interface TransfersHost {
  store: KeyValueStore;
  clock: PostingClock & { now(): number };
  client(network: Network): TonClient4;
  newestBlock(network: Network): StreamBlock | undefined;
  sendToRelay: typeof fetchGaslessSend;
}

/** A stored transfer at work. */
interface Run extends Pick<PostRequest, 'isDismissed'> {
  posting: Posting;
  isUnknown: boolean;
  hasRecord: boolean;
  settle(outcome: FinalOutcome & Pick<Outcome, 'heard'>): void;
  /** Both are fulfilled once store and record are up to date. */
  outcome: Promise<Outcome>;
  final: Promise<FinalOutcome>;
}

/** The app has one, `openTransfers`. Tests make their own; a second one over the same store is a restart. */
export function createOpenTransfers({ store, clock, client, newestBlock, sendToRelay }: TransfersHost) {
  const runs = new Map<StoredTransfer, Run>();
  const wallets = new Map<string, StoredWallet>();
  const untold: TonTransferNews[] = [];
  let listener: ((news: TonTransferNews) => void) | undefined;
  /** How many have landed whose success was news to the user, and which of them was each wallet's last. */
  let landings = 0;
  const lastLandings = new Map<StoredWallet, number>();
  let isStarted = false;
  const retry = createBackoff({ clock, onError: (name, error) => logger(name).warn(errorText(error)) });

  function start(): void {
    if (isStarted) return;
    isStarted = true;
    for (const wallet of readStoredWallets(store)) {
      wallets.set(walletKey(wallet.address, wallet.network), wallet);
      for (const transfer of wallet.transfers) {
        if (!transfer.hasEnded) becomeUnknown(wallet, transfer, run(wallet, transfer, true));
        if (transfer.unheard) tell(wallet, transfer, transfer.unheard);
      }
    }
  }

  function walletOf(address: Address, { isTestnet }: Network): StoredWallet {
    start();
    const key = walletKey(address, { isTestnet });
    const wallet = wallets.get(key) ?? { address, network: { isTestnet }, transfers: [] };
    wallets.set(key, wallet);
    return wallet;
  }

  /** What was stored before is still true enough to go on from, so a full device stops nothing. */
  function save(wallet: StoredWallet): void {
    wallet.transfers = wallet.transfers.filter(({ hasEnded, unheard }) => !hasEnded || unheard);
    try {
      storeWallet(store, wallet);
    } catch (error) {
      captureError(error, 'openTransfers:save');
    }
  }

  /** What to call once the user has read this. */
  const hearing = (wallet: StoredWallet, transfer: StoredTransfer, word: StoredTransfer['unheard']) => () => {
    // By now there may be something newer to read, or the wallet may be forgotten.
    if (transfer.unheard !== word || !wallet.transfers.includes(transfer)) return;
    transfer.unheard = undefined;
    save(wallet);
  };

  function tell(wallet: StoredWallet, transfer: StoredTransfer, outcome: TonTransferNews['outcome']): void {
    const news = {
      address: wallet.address,
      network: wallet.network,
      transfer,
      payment: transfer.record,
      outcome,
      isCorrection: outcome.status === 'sent' && transfer.hasLapsed,
      final: runs.get(transfer)?.final,
      heard: hearing(wallet, transfer, outcome),
    };
    if (listener) listener(news);
    else untold.push(news);
  }

  function becomeUnknown(wallet: StoredWallet, transfer: StoredTransfer, running: Run): void {
    running.isUnknown = true;
    running.hasRecord = true;
    if (!transfer.hasLapsed) showRecord(wallet, transfer, 'pending');
  }

  function run(
    wallet: StoredWallet,
    transfer: StoredTransfer,
    wasPosted: boolean,
    { onTaken, isDismissed }: Pick<PostRequest, 'onTaken' | 'isDismissed'> = {},
  ): Run {
    const { address, network } = wallet;
    const boc = transfer.external.toBoc();
    const tellTaken = settleOnce(onTaken);
    const getSeqno = transfer.hasSeqnoInData ? seqnoInData : seqnoByGetMethod;
    const posting = postTransfer(
      { ...transfer, wallet: { address, getSeqno } },
      {
        client: client(network),
        clock,
        newestBlock: () => newestBlock(network),
        wasPosted,
        isGivenUp: transfer.hasLapsed,
        async deliver() {
          if (transfer.viaRelay) {
            return sendToRelay({ wallet_public_key: toHex(transfer.publicKey), boc: toHex(boc) }, network.isTestnet);
          }
          await client(network).sendMessage(boc);
          return { ok: true };
        },
        onTaken() {
          if (!running.hasRecord) showRecord(wallet, transfer, 'pending');
          running.hasRecord = true;
          tellTaken();
        },
        onSlow() {
          if (running.isUnknown || transfer.hasLapsed) return;
          becomeUnknown(wallet, transfer, running);
          answer({ status: 'unknown', final, next: Promise.race([final, givenUp]) });
        },
        onGivenUp(word) {
          if (transfer.hasLapsed) return;
          transfer.hasLapsed = true;
          transfer.unheard = word;
          save(wallet);
          timeOutRecord(wallet, transfer);
          giveUp(word);
          if (running.isUnknown || word.status === 'lapsed') tell(wallet, transfer, word);
          else answer({ ...word, final, heard: hearing(wallet, transfer, word) });
        },
      },
    );

    const { promise: final, resolve: settle } = Promise.withResolvers<FinalOutcome & Pick<Outcome, 'heard'>>();
    const { promise: outcome, resolve: answer } = Promise.withResolvers<Outcome>();
    const { promise: givenUp, resolve: giveUp } = Promise.withResolvers<GivenUp>();
    const running: Run = { posting, isDismissed, isUnknown: false, hasRecord: false, settle, outcome, final };
    runs.set(transfer, running);
    void final.then(answer);
    void posting.final.then(async (seen) => {
      const isReplaced = seen.status === 'notSent' && seen.reason === 'replaced';
      if (isReplaced && !transfer.hasLapsed) await endsOfGivenUp(wallet);
      if (runs.has(transfer)) finish(wallet, transfer, running, seen);
    });
    return running;
  }

  /** One of them may be what has used a number. */
  async function endsOfGivenUp({ transfers }: StoredWallet): Promise<void> {
    const watched = transfers.flatMap((transfer) => (transfer.hasLapsed && runs.get(transfer)) || []);
    for (const { posting } of watched) posting.lookNow();
    await Promise.all(watched.map(({ final }) => final));
  }

  function finish(wallet: StoredWallet, transfer: StoredTransfer, running: Run, outcome: FinalOutcome): void {
    end(transfer);
    const { block, now } = outcome;
    const { hasLapsed } = transfer;
    const isDismissed = !!running.isDismissed?.();
    const isSent = outcome.status === 'sent';
    // Of a success, the screen that waits or the row that it has gone to says enough. The failure of one that was given up is
    // no news, and would be taken for its successor's.
    const isNews = isSent ? hasLapsed || running.isUnknown || isDismissed : running.isUnknown && !hasLapsed;
    const isToRead = isNews || (isSent ? outcome.missing > 0 : !hasLapsed);
    transfer.hasEnded = true;
    // Whoever has closed its screen may think it cancelled.
    transfer.hasLapsed ||= isDismissed;
    // What the user was told of one that was given up stays true, and may be unread.
    if (isToRead) transfer.unheard = outcome;
    if (!wallet.lastSeen || wallet.lastSeen.block < block) wallet.lastSeen = { block, now };
    save(wallet);

    if (isSent) showRecord(wallet, transfer, 'sent', outcome.lt);
    else timeOutRecord(wallet, transfer);
    if (isNews) tell(wallet, transfer, outcome);
    running.settle(isToRead && !isNews ? { ...outcome, heard: hearing(wallet, transfer, outcome) } : outcome);
    if (!isSent || !isNews) return;

    lastLandings.set(wallet, ++landings);
    for (const other of wallet.transfers) {
      const beaten = other.seqno === transfer.seqno && runs.get(other);
      if (beaten) finish(wallet, other, beaten, { status: 'notSent', reason: 'overtaken', block, now });
    }
  }

  function end(transfer: StoredTransfer): Run | undefined {
    const running = runs.get(transfer);
    running?.posting.stop();
    runs.delete(transfer);
    return running;
  }

  /** An older block would show a sequence number that is used up. A chain that began anew isn't waited for. */
  const isOutdated = ({ lastSeen }: StoredWallet, { block, now }: Pick<SigningState, 'block' | 'now'>) =>
    !!lastSeen && block < lastSeen.block && now < lastSeen.now + LAG;

  function barringRun(wallet: StoredWallet): Run | undefined {
    const transfer = wallet.transfers.find(({ hasLapsed, hasEnded }) => !hasLapsed && !hasEnded);
    return transfer && runs.get(transfer);
  }

  /** Whoever began to pay before it landed may be paying the same again. */
  function refuseIfLanded(wallet: StoredWallet, since: number): void {
    if ((lastLandings.get(wallet) ?? 0) > since) throw new SigningRefused('overtaken');
  }

  async function readState(contract: WalletContract, wallet: StoredWallet): Promise<SigningState> {
    const node = client(wallet.network);
    const { last, now } = await node.getLastBlock();
    const block = last.seqno;
    if (isOutdated(wallet, { block, now })) throw new Error('The node is behind the last transfer');
    const [{ account }, seqno] = await Promise.all([
      node.getAccountLite(block, contract.address),
      contract.getSeqno(node.providerAt(block, contract.address)),
    ]);
    return { ...walletState(account, seqno), block, now };
  }

  /** Up to V4 a wallet has one address for both networks, and its requests name neither. */
  async function readOnMainnet(contract: WalletContract, { isTestnet }: Network): Promise<SigningState | null> {
    if (!isTestnet || contract instanceof WalletContractV5) return null;
    return readState(contract, walletOf(contract.address, { isTestnet: false }));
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
          const running = runs.get(transfer);
          void running?.final.then(({ status }) => onEnd?.(transfer, status === 'sent'));
          if (running?.hasRecord && !transfer.hasLapsed) showRecord(wallet, transfer, 'pending');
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
        const open = barringRun(wallet);
        if (open) {
          open.posting.lookNow();
          if (open.isUnknown || open.isDismissed?.()) throw new SigningRefused('earlierOpen');
          await unlessAborted(open.outcome, signal);
          continue;
        }
        const read = () => Promise.all([readState(contract, wallet), readOnMainnet(contract, network)]);
        const [state, onMainnet] = await retry('prepareSigning', read, { signal });
        signal?.throwIfAborted();
        refuseIfLanded(wallet, since);
        if (barringRun(wallet) || isOutdated(wallet, state)) continue;

        // The number of one that was given up is used: whether by that one must be known before the user pays again.
        const used = wallet.transfers.find((transfer) => transfer.seqno < state.seqno && runs.has(transfer));
        const running = used && runs.get(used);
        if (!running) return { ...state, landings: since, onMainnet };
        running.posting.lookNow();
        await unlessAborted(Promise.race([running.final, clock.wait(LOOK_AGAIN_MS, signal)]), signal);
      }
    },

    /**
     * Stores a signed transfer and posts it until its outcome is known, whatever becomes of the caller. Raises, with
     * nothing posted, when it can't be stored, and `SigningRefused` when another came between `prepareSigning` and this.
     */
    async post({ transfer: signed, network, state, record, isUnlisted, ...listener }: PostRequest): Promise<Outcome> {
      const { wallet: contract, ...fields } = signed;
      const wallet = walletOf(contract.address, network);
      refuseIfLanded(wallet, state.landings);
      if (barringRun(wallet)) throw new SigningRefused('earlierOpen');
      if (isOutdated(wallet, state)) throw new SigningRefused('outdated');
      if (mayRunOnMainnet(signed, state)) throw new SigningRefused('alsoOnMainnet');
      // Signed twice, a request without expiry is the same bytes: one payment, and both callers hear what becomes of it.
      const twin = wallet.transfers.find((other) => other.body.equals(signed.body) && runs.has(other));

      const transfer: StoredTransfer = {
        publicKey: contract.publicKey,
        hasSeqnoInData: contract instanceof WalletContractV1R1,
        ...fields,
        record,
        isUnlisted,
        block: state.block,
        lastLt: state.lastLt,
        nodeTime: state.now,
        signedAt: clock.now(),
        hasLapsed: false,
      };
      const transfers = [...wallet.transfers.filter((other) => other !== twin), transfer];
      storeWallet(store, { ...wallet, transfers });
      wallet.transfers = transfers;
      const earlier = twin && end(twin);
      const running = run(wallet, transfer, false, listener);
      if (earlier) void running.final.then(earlier.settle);
      return running.outcome;
    },

    /** Something suggests that the wallet's transfer has landed. */
    lookNow(address: Address, network: Network): void {
      for (const transfer of walletOf(address, network).transfers) runs.get(transfer)?.posting.lookNow();
    },

    /** Forgets the transfers of an address, on both networks. Their posting stops and reports nothing. */
    drop(address: Address): void {
      for (const isTestnet of [false, true]) {
        const wallet = walletOf(address, { isTestnet });
        for (const transfer of wallet.transfers.splice(0)) end(transfer);
        wallets.delete(walletKey(address, wallet.network));
        store.delete(walletKey(address, wallet.network));
      }
      untold.splice(0, untold.length, ...untold.filter((news) => !news.address.equals(address)));
    },

    /** One listens at a time. News wait while nobody does. Gives the end of listening. */
    listen(next: (news: TonTransferNews) => void): () => void {
      listener = next;
      for (const news of untold.splice(0)) next(news);
      return () => {
        if (listener === next) listener = undefined;
      };
    },
  };
}

export type OpenTransfers = ReturnType<typeof createOpenTransfers>;

function showRecord(
  { address, network }: StoredWallet,
  { record, isUnlisted, seqno, block, signedAt, external }: StoredTransfer,
  status: PendingTransactionStatus,
  lt?: bigint | null,
): void {
  if (!record || isUnlisted) return;
  pendingTransactionsState.register(address, network, {
    ...record,
    id: `pending-${seqno}`,
    status,
    seqno,
    blockSeqno: block,
    time: Math.floor(signedAt / 1000),
    hash: external.hash(),
    ...(lt ? { lt } : {}),
  });
}

/** A later transfer with the same number may have the `id` by now. */
function timeOutRecord({ address, network }: StoredWallet, { external }: StoredTransfer): void {
  const isOwn = (record: PendingTransaction) => record.status === 'pending' && equalBytes(record.hash, external.hash());
  pendingTransactionsState.set(address, network, (records) =>
    records.some(isOwn) ? records.map((one) => (isOwn(one) ? { ...one, status: 'timed-out' } : one)) : records,
  );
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
