import type { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';
import { ref, uint } from './codecs';
import { type CurrencyCollection, loadCurrencies } from './currency';
import { Dictionary } from './dictionary';
import { loadMessage, type Message } from './message';
import { MAX_ACTIONS } from './outList';
import { loadDescription, type TransactionDescription } from './transactionDescription';

export type AccountStatus = 'uninitialized' | 'frozen' | 'active' | 'non-existing';

export interface Transaction {
  /** The transaction's own hash, by which the next one of the account refers to it. */
  hash: Uint8Array;
  /** Account id. The workchain is not part of a transaction. */
  address: Uint8Array;
  lt: bigint;
  prevTransactionHash: Uint8Array;
  prevTransactionLt: bigint;
  /** Unix seconds. */
  now: number;
  oldStatus: AccountStatus;
  endStatus: AccountStatus;
  inMessage: Message | null;
  /** In the order in which they were sent. */
  outMessages: Message[];
  totalFees: CurrencyCollection;
  /** Hashes of the account's state before and after. */
  stateUpdate: { oldHash: Uint8Array; newHash: Uint8Array };
  description: TransactionDescription;
  raw: Cell;
}

const STATUSES: readonly AccountStatus[] = ['uninitialized', 'frozen', 'active', 'non-existing'];

/** Reads a transaction from the beginning of its cell. */
export function loadTransaction(slice: Slice): Transaction {
  const raw = slice.asCell();
  if (slice.loadUint(4) !== 7) throw new Error('Not a transaction');
  const address = slice.loadBytes(32);
  const lt = slice.loadUintBig(64);
  const prevTransactionHash = slice.loadBytes(32);
  const prevTransactionLt = slice.loadUintBig(64);
  const now = slice.loadUint(32);
  slice.skip(15); // the number of out messages
  const oldStatus = STATUSES[slice.loadUint(2)]!;
  const endStatus = STATUSES[slice.loadUint(2)]!;
  const messages = slice.loadRef().beginParse();
  const inMessage = messages.loadMaybeRef();
  const outMessages = Dictionary.load(messages, uint(15), ref, { limit: MAX_ACTIONS }).values();
  return {
    hash: raw.hash(),
    address,
    lt,
    prevTransactionHash,
    prevTransactionLt,
    now,
    oldStatus,
    endStatus,
    inMessage: inMessage && loadMessage(inMessage.beginParse()),
    outMessages: outMessages.map((message) => loadMessage(message.beginParse())),
    totalFees: loadCurrencies(slice),
    stateUpdate: loadStateUpdate(slice.loadRef().beginParse()),
    description: loadDescription(slice.loadRef().beginParse()),
    raw,
  };
}

function loadStateUpdate(slice: Slice): Transaction['stateUpdate'] {
  if (slice.loadUint(8) !== 0x72) throw new Error('Not a state update');
  return { oldHash: slice.loadBytes(32), newHash: slice.loadBytes(32) };
}
