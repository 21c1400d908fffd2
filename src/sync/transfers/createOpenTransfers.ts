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
  type Lapsed,
  type Outcome,
  type Posting,
  type PostingClock,
  postTransfer,
  type StreamBlock,
} from '@/ton/postTransfer';
import { seqnoInData, WalletContractV1R1 } from '@/ton/wallets/classic';
import { seqnoByGetMethod, type WalletContract } from '@/ton/wallets/WalletContract';
import { type WalletState, walletState } from '@/ton/wallets/walletState';
import type { fetchGaslessSend } from './gaslessRelay';
import type { PendingTransaction, PendingTransactionStatus } from './pendingRecords';
import { pendingTransactionsState } from './pendingTransfers';
import { readStoredWallets, type StoredTransfer, type StoredWallet, storeWallet, walletKey } from './storedTransfers';
import type { TransferNews } from './transferNews';

/** No node lags this long. A chain that began anew must not be waited for for ever. */
const LAG_MS = 600_000;
const LOOK_AGAIN_MS = 2000;

export interface SigningState extends WalletState {
  block: number;
  /** Unix seconds by the node's clock. */
  now: number;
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
  /** An account that is gone counts as sent. */
  destroys: boolean;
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
  state: SigningState;
  record?: RecordDraft;
  /** A server has accepted it. That says nothing about the outcome. */
  onTaken?(): void;
  /** The user has closed its screen. He may think it cancelled, and pay again. */
  isDismissed?(): boolean;
}

/** A payment without a record has nothing to be named by. */
export interface TonTransferNews extends TransferNews<RecordDraft | undefined, FinalOutcome | Lapsed> {
  address: Address;
  network: Network;
  transfer: Pick<SignedTransfer, 'body' | 'messageCount' | 'viaRelay'>;
}

/** Nothing may be signed now: an earlier transfer is not confirmed, or one that was given up has just gone through. */
export class SigningRefused extends Error {
  constructor(readonly reason: 'earlierOpen' | 'wentThrough') {
    super(`Signing refused: ${reason}`);
    this.name = 'SigningRefused';
  }
}

export interface Surroundings {
  store: KeyValueStore;
  clock: PostingClock;
  client(network: Network): TonClient4;
  newestBlock(network: Network): StreamBlock | undefined;
  sendToRelay: typeof fetchGaslessSend;
}

/** A stored transfer at work. */
interface Run extends Pick<PostRequest, 'isDismissed'> {
  posting: Posting;
  isUnknown: boolean;
  hasRecord: boolean;
  settle(outcome: FinalOutcome): void;
  /** Those of the posting, fulfilled once store and record are up to date. */
  outcome: Promise<Outcome>;
  final: Promise<FinalOutcome>;
}

/** The app has one, `openTransfers`. Tests make their own; a second one over the same store is a restart. */
export function createOpenTransfers({ store, clock, client, newestBlock, sendToRelay }: Surroundings) {
  const runs = new Map<StoredTransfer, Run>();
  const wallets = new Map<string, StoredWallet>();
  const unheard: TonTransferNews[] = [];
  let listener: ((news: TonTransferNews) => void) | undefined;
  let isStarted = false;
  const retry = createBackoff({ clock, onError: (name, error) => logger(name).warn(errorText(error)) });

  function start(): void {
    if (isStarted) return;
    isStarted = true;
    for (const wallet of readStoredWallets(store)) {
      const key = walletKey(wallet.address, wallet.network);
      if (wallet.transfers.length > 0 || wallet.wentThrough || oldestBlock(wallet) > 0) wallets.set(key, wallet);
      else store.delete(key);
      for (const transfer of wallet.transfers) becomeUnknown(wallet, transfer, run(wallet, transfer, true));
    }
  }

  function walletOf(address: Address, { isTestnet }: Network): StoredWallet {
    start();
    const key = walletKey(address, { isTestnet });
    const wallet = wallets.get(key) ?? { address, network: { isTestnet }, transfers: [], wentThrough: false };
    wallets.set(key, wallet);
    return wallet;
  }

  /** What was stored before is still true enough to go on from, so a full device stops nothing. */
  function save(wallet: StoredWallet): void {
    try {
      storeWallet(store, wallet);
    } catch (error) {
      captureError(error, 'openTransfers:save');
    }
  }

  function tell(
    { address, network }: StoredWallet,
    transfer: StoredTransfer,
    outcome: TonTransferNews['outcome'],
  ): void {
    const news = { address, network, transfer, payment: transfer.record, outcome, heard() {} };
    if (listener) listener(news);
    else unheard.push(news);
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
        onLapsed() {
          if (transfer.hasLapsed) return;
          transfer.hasLapsed = true;
          save(wallet);
          timeOutRecord(wallet, transfer);
          tell(wallet, transfer, { status: 'lapsed' });
        },
      },
    );

    const { promise: final, resolve: settle } = Promise.withResolvers<FinalOutcome>();
    const outcome = posting.outcome.then(async (seen): Promise<Outcome> => {
      if (seen.status !== 'unknown') return final;
      if (!running.isUnknown) becomeUnknown(wallet, transfer, running);
      return { ...seen, final };
    });
    const running: Run = { posting, isDismissed, isUnknown: false, hasRecord: false, settle, outcome, final };
    runs.set(transfer, running);

    void posting.final.then((seen) => finish(wallet, transfer, running, seen));
    return running;
  }

  function finish(wallet: StoredWallet, transfer: StoredTransfer, running: Run, outcome: FinalOutcome): void {
    runs.delete(transfer);
    wallet.transfers = wallet.transfers.filter((other) => other !== transfer);
    wallet.lastOutcome = { block: Math.max(outcome.block, oldestBlock(wallet)), at: clock.now() };
    if (outcome.status === 'sent' && transfer.hasLapsed) wallet.wentThrough = true;
    save(wallet);
    if (outcome.status === 'sent') showRecord(wallet, transfer, 'sent', outcome.lt);
    else timeOutRecord(wallet, transfer);
    running.settle(outcome);
    // The failure of one that was given up is no news, and would be taken for the failure of its successor.
    const isNews = running.isUnknown && (outcome.status === 'sent' || !transfer.hasLapsed);
    if (isNews) tell(wallet, transfer, outcome);
  }

  function end(transfer: StoredTransfer): Run | undefined {
    const running = runs.get(transfer);
    running?.posting.stop();
    runs.delete(transfer);
    return running;
  }

  /** An older block would show a sequence number that is used up. */
  const oldestBlock = ({ lastOutcome }: StoredWallet) =>
    lastOutcome && Math.abs(clock.now() - lastOutcome.at) < LAG_MS ? lastOutcome.block : 0;

  function barringRun(wallet: StoredWallet): Run | undefined {
    const transfer = wallet.transfers.find(({ hasLapsed }) => !hasLapsed);
    return transfer && runs.get(transfer);
  }

  function refuseOnceIfLanded(wallet: StoredWallet): void {
    if (!wallet.wentThrough) return;
    wallet.wentThrough = false;
    save(wallet);
    throw new SigningRefused('wentThrough');
  }

  async function readState(contract: WalletContract, wallet: StoredWallet): Promise<SigningState> {
    const node = client(wallet.network);
    const { last, now } = await node.getLastBlock();
    const block = last.seqno;
    if (block < oldestBlock(wallet)) throw new Error('The node is behind the last transfer');
    const [{ account }, seqno] = await Promise.all([
      node.getAccountLite(block, contract.address),
      contract.getSeqno(node.providerAt(block, contract.address)),
    ]);
    return { ...walletState(account, seqno), block, now };
  }

  return {
    /** Goes on with the stored transfers, and brings their records back. Call it at the start and after a reboot. */
    resume(): void {
      start();
      for (const wallet of wallets.values()) {
        for (const transfer of wallet.transfers) {
          if (runs.get(transfer)?.hasRecord && !transfer.hasLapsed) showRecord(wallet, transfer, 'pending');
        }
      }
    },

    /**
     * What to sign the wallet's next transfer with. Waits for an open one first, and reads until it gets an answer or
     * the signal aborts. Raises `SigningRefused`, or the signal's reason.
     */
    async prepareSigning(contract: WalletContract, network: Network, signal?: AbortSignal): Promise<SigningState> {
      const wallet = walletOf(contract.address, network);
      for (;;) {
        signal?.throwIfAborted();
        const open = barringRun(wallet);
        if (open) {
          open.posting.lookNow();
          if (open.isUnknown || open.isDismissed?.()) throw new SigningRefused('earlierOpen');
          await unlessAborted(open.outcome, signal);
          continue;
        }
        refuseOnceIfLanded(wallet);
        const state = await retry('prepareSigning', () => readState(contract, wallet), { signal });
        signal?.throwIfAborted();
        if (barringRun(wallet) || wallet.wentThrough || state.block < oldestBlock(wallet)) continue;

        // The number of a lapsed transfer was used: whether by that one must be known before the user pays again.
        const overtaken = wallet.transfers.find(({ seqno }) => seqno < state.seqno);
        const running = overtaken && runs.get(overtaken);
        if (!running) return state;
        running.posting.lookNow();
        await unlessAborted(Promise.race([running.final, clock.wait(LOOK_AGAIN_MS, signal)]), signal);
      }
    },

    /**
     * Stores a signed transfer and posts it until its outcome is known, whatever becomes of the caller. Raises, with
     * nothing posted, when it can't be stored, and `SigningRefused` when another came between `prepareSigning` and this.
     */
    async post({ transfer: signed, network, state, record, ...listener }: PostRequest): Promise<Outcome> {
      const { wallet: contract, ...fields } = signed;
      const wallet = walletOf(contract.address, network);
      refuseOnceIfLanded(wallet);
      if (barringRun(wallet) || state.block < oldestBlock(wallet)) throw new SigningRefused('earlierOpen');
      // Signed twice, a request without expiry is the same bytes: one payment, which the newer caller takes over.
      const twin = wallet.transfers.find((other) => other.body.equals(signed.body));

      const transfer: StoredTransfer = {
        publicKey: contract.publicKey,
        hasSeqnoInData: contract instanceof WalletContractV1R1,
        ...fields,
        record,
        block: state.block,
        lastLt: state.lastLt,
        nodeTime: state.now,
        signedAt: clock.now(),
        hasLapsed: false,
      };
      const transfers = [...wallet.transfers.filter((other) => other !== twin), transfer];
      storeWallet(store, { ...wallet, transfers });
      wallet.transfers = transfers;
      if (twin) end(twin)?.settle({ status: 'notSent', reason: 'replaced', block: state.block });

      return run(wallet, transfer, twin !== undefined, listener).outcome;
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
      unheard.splice(0, unheard.length, ...unheard.filter((news) => !news.address.equals(address)));
    },

    /** One listens at a time. News wait while nobody does. Gives the end of listening. */
    listen(next: (news: TonTransferNews) => void): () => void {
      listener = next;
      for (const news of unheard.splice(0)) next(news);
      return () => {
        if (listener === next) listener = undefined;
      };
    },
  };
}

export type OpenTransfers = ReturnType<typeof createOpenTransfers>;

function showRecord(
  { address, network }: StoredWallet,
  { record, seqno, block, signedAt, external }: StoredTransfer,
  status: PendingTransactionStatus,
  lt?: bigint | null,
): void {
  if (!record) return;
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
