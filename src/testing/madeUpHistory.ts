/*
 * Builds stored transactions, pending records, transfers and message bodies whose defaults fit one
 * another. Addresses and hashes are a seed repeated over their bytes, so a test can foretell them.
 * Bounced and gasless entries go through `madeUpTransaction`, which has the app's own `parseBody`
 * and `resolveOperation` read the encoded body. The makers that take `changes` spread them last,
 * so a caller's field wins over the default.
 */
import { base58 } from '@scure/base';
import type { FormatContext } from '@/sync/history/prepareMessages';
import type {
  JettonTransfer,
  SolanaTransaction,
  StoredMessage,
  StoredTransaction,
} from '@/sync/history/transactionRecords';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import { resolveOperation } from '@/sync/transfers/resolveOperation';
import { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import { jettonTransferBody } from '@/ton/contracts/jettonTransfer';
import { OperationType, parseBody } from '@/ton/messageBody';

// Entries and records for tests and the gallery.

export const madeUpAddress = (seed: number) => new Address(0, new Uint8Array(32).fill(seed));
/**
 * A byte array keeps only the low eight bits of the seed, so 1 and 257 give the same hash. Tests
 * that need distinct hashes have to keep their seeds within one such range.
 */
const hashOf = (seed: number) => new Uint8Array(32).fill(seed);

export const [owner, friend, relay, jettonWallet, jettonMaster] = [1, 2, 3, 4, 5].map(madeUpAddress) as [
  Address,
  Address,
  Address,
  Address,
  Address,
];

/** The owner holds one jetton, "BEAN". */
export function madeUpContext({ decimals = 6, isScam = false, isVerified = true } = {}): FormatContext {
  // The same record stands under the wallet's address and the master's, so a lookup by either
  // finds it.
  const held = { master: { address: `${jettonMaster}`, name: 'Bean', symbol: 'BEAN', decimals }, isScam, isVerified };
  return {
    owner: `${owner}`,
    network: { isTestnet: false },
    jettons: { [`${jettonWallet}`]: held, [`${jettonMaster}`]: held },
    relay: `${relay}`,
  };
}

/**
 * What is left out is filled in by `madeUpTransaction`: the friend, 10 ** 9 units and an empty
 * body.
 */
export interface MadeUpMessage {
  /** Its other end. */
  party?: Address;
  value?: bigint;
  body?: Cell;
  /**
   * Kept on the stored message only. Neither `parsed` nor the operation takes account of it.
   */
  extraCurrency?: Record<string, string>;
}

/**
 * With `received` the entry is an incoming one, even if `sent` has messages too. With neither it
 * is an outgoing one that failed.
 */
interface MadeUpTransaction {
  received?: MadeUpMessage;
  sent?: MadeUpMessage[];
  /**
   * Also the seed of the transaction's hash, so entries of one list need different ones.
   */
  lt?: number;
  time?: number;
  seqno?: number;
}

export function madeUpTransaction({ received, sent = [], lt = 1, time = 1000, seqno }: MadeUpTransaction) {
  // `party` is written as the destination. That is right for sent messages; the received one is
  // passed with the owner in its place, and its sender shows only as `resolvedAddress`.
  const stored = ({ party = friend, value = 10n ** 9n, body = Cell.EMPTY, extraCurrency }: MadeUpMessage) =>
    ({
      info: { type: 'internal', dest: `${party}`, value: `${value}`, extraCurrency },
      body: body.toBase64(),
    }) satisfies StoredMessage;
  // One message speaks for the whole entry: the received one, or else the first sent. Sending 5n
  // and 7n gives an amount of -5, not -12.
  const { party = friend, value = 10n ** 9n, body: cell = Cell.EMPTY } = received ?? sent[0] ?? {};
  const [amount, body] = [received ? value : -value, parseBody(cell)];
  const transaction: StoredTransaction = {
    lt: `${lt}`,
    hash: toBase64(hashOf(lt)),
    time,
    fees: '2500000',
    outMessagesCount: sent.length,
    outMessages: sent.map(stored),
    inMessage: received ? stored({ ...received, party: owner }) : null,
    parsed: {
      kind: received ? 'in' : 'out',
      status: received || sent.length > 0 ? 'success' : 'failed',
      amount: `${amount}`,
      resolvedAddress: `${party}`,
      bounced: false,
      body: body?.type === 'payload' ? { type: 'payload' } : body,
      seqno: seqno ?? null,
    },
    operation: resolveOperation({ account: party, amount, body }, false),
  };
  return transaction;
}

/** What comes back of a message that its recipient refused. */
export function madeUpBounced(lt: number, { party, value, body = Cell.EMPTY }: MadeUpMessage): StoredTransaction {
  // A bounce brings back no more than the first 256 bits of the body, and none of its references.
  // With the 32-bit mark before them, a body of 100 bits returns as 132 bits and one of 600 as
  // 288.
  const count = Math.min(body.bitLength, 256);
  const returned = beginCell()
    .storeUint(2 ** 32 - 1, 32)
    .storeBits(body.beginParse().loadBits(count), 0, count)
    .endCell();
  const entry = madeUpTransaction({ lt, received: { party, value, body: returned } });
  // `madeUpTransaction` sets `bounced` to false, so it is overridden here. The operation stays as
  // resolved from the returned body.
  return { ...entry, parsed: { ...entry.parsed, bounced: true } };
}

/** From the owner to a friend. */
export const madeUpJettonTransfer = (changes: Partial<JettonTransfer> = {}): JettonTransfer => ({
  trace_id: toBase64(hashOf(7)),
  transaction_lt: '2',
  transaction_hash: toBase64(hashOf(8)),
  transaction_now: 1000,
  transaction_aborted: false,
  source: `${owner}`,
  destination: `${friend}`,
  amount: '1500000',
  forward_payload: null,
  custom_payload: null,
  ...changes,
});

/**
 * The id and the hash follow a changed `seqno`, so records with different small numbers stay
 * apart: 7 gives `pending-7` and a hash of sevens. An entry whose `lt` is 7 has the same hash
 * bytes.
 */
export const madeUpRecord = (changes: Partial<PendingTransaction> = {}): PendingTransaction => ({
  id: `pending-${changes.seqno ?? 5}`,
  status: 'pending',
  fees: 2_500_000n,
  amount: -1_500_000_000n,
  address: friend,
  seqno: 5,
  body: null,
  time: 1000,
  hash: hashOf(changes.seqno ?? 5),
  ...changes,
});

/** That of a record for the transfer of `madeUpJettonTransfer`. */
export const madeUpTokenBody = {
  type: 'token',
  jetton: { master: jettonMaster, wallet: jettonWallet, symbol: 'BEAN', decimals: 6 },
  target: friend,
  amount: 1_500_000n,
  comment: null,
} as const;

/**
 * A string payload is wrapped as a comment, while a cell is forwarded untouched. Leaving out
 * `rest` means the owner; only an explicit `null` gives no response address.
 */
export const transferOf = (
  amount: bigint,
  destination = friend,
  payload?: string | Cell,
  rest: Address | null = owner,
): Cell =>
  jettonTransferBody({
    queryId: 0n,
    amount,
    destination,
    responseDestination: rest,
    customPayload: null,
    forwardTonAmount: 1n,
    forwardPayload: typeof payload === 'string' ? commentBody(payload) : (payload ?? null),
  });

/**
 * The order and widths of the fields are the message's layout, so they can't be rearranged. The
 * comment goes into a reference of its own, never inline.
 */
export const noticeOf = (amount: bigint, sender = friend, comment?: string): Cell =>
  beginCell()
    .storeUint(OperationType.JettonTransferNotification, 32)
    .storeUint(0, 64)
    .storeCoins(amount)
    .storeAddress(sender)
    .storeMaybeRef(comment ? commentBody(comment) : null)
    .endCell();

/** The relay delivers the owner's request, which pays the friend and the fee. */
export const madeUpGasless = ({ seqno = 5, ...more }: Pick<MadeUpTransaction, 'lt' | 'time' | 'seqno'> = {}) =>
  madeUpTransaction({
    ...more,
    received: {
      party: relay,
      body: beginCell().storeUint(0x73696e74, 32).storeUint(0, 64).storeUint(seqno, 32).endCell(),
    },
    sent: [transferOf(1_500_000n), transferOf(30_000n, relay)].map((body) => ({
      party: jettonWallet,
      value: 50_000_000n,
      body,
    })),
  });

/**
 * A Solana address is 32 bytes in base58, which is just the length that `hashOf` gives.
 */
export const madeUpSolanaAddress = (seed: number) => base58.encode(hashOf(seed));

/** It moves nothing until it is told to. */
export const madeUpSolanaTransaction = (changes: Partial<SolanaTransaction> = {}): SolanaTransaction => ({
  signature: base58.encode(new Uint8Array(64).fill(9)),
  type: 'TRANSFER',
  feePayer: madeUpSolanaAddress(1),
  timestamp: 1000,
  transactionError: null,
  nativeTransfers: [],
  tokenTransfers: [],
  accountData: [],
  ...changes,
});
