import type { Address } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import type { TupleItem } from '@/ton/tlb/stack';
import type { NetworkName } from '../world';
import type { NewAccount } from './account';
import type { Action, Script } from './scripted';

export interface AccountState {
  address: Address;
  type: 'uninit' | 'active' | 'frozen';
  balance: bigint;
  /** Extra currencies: amount by id. */
  currencies: ExtraCurrency;
  code: Cell | null;
  data: Cell | null;
  stateHash: Uint8Array | null;
  last: { lt: bigint; hash: Uint8Array } | null;
  storage: { lastPaid: number; duePayment: bigint | null; cells: number; bits: number; publicCells: number } | null;
}

export interface Block {
  network: NetworkName;
  seqno: number;
  /** Unix seconds. */
  time: number;
  /** Every transaction of the block, oldest first. */
  transactions: { address: Address; lt: bigint; hash: Uint8Array }[];
}

/** The exit code of a get-method that the contract doesn't have. */
export const NO_METHOD = 11;

interface MethodResult {
  exitCode: number;
  stack: TupleItem[];
  /** The stack in Base64 as the virtual machine left it, where that ran. */
  raw?: string;
}

/** Where a transaction stands. */
export interface Executed {
  address: Address;
  lt: bigint;
  hash: Uint8Array;
  /** Hash of the transaction that began the chain of messages. */
  trace: Uint8Array;
}

/** One TON network. Reads name a block; without one, they take the newest that was announced. */
export interface Chain {
  readonly network: NetworkName;
  readonly newest: Block;
  /**
   * Accepts an external message for the next block, or throws `NotAccepted`. A server tries it on the newest block that it
   * has, which is `seqno`. `lateBy` is asked when the message is new.
   */
  send(message: Cell, options?: { seqno?: number; lateBy?: () => number }): void;
  makeBlock(): Block;
  /** True while a message waits for a block. */
  readonly isBusy: boolean;
  account(address: Address, seqno?: number): AccountState;
  run(address: Address, method: string, args: TupleItem[], seqno?: number): MethodResult;
  /** Transaction cells, newest first, from the one that is named. None if there is no such transaction. */
  transactions(address: Address, lt: bigint, hash: Uint8Array, count: number): Cell[];
  /** The transaction that has this hash, or that the external message with this hash caused. */
  executed(hash: Uint8Array): Executed | null;
  /** True while the external message with this hash waits for its block. */
  isWaiting(hash: Uint8Array): boolean;
  /** Null if no such block was announced. */
  block(seqno: number): Block | null;
  /** The newest block that is not after this time. */
  blockAtTime(time: number): Block | null;
  /** The block that holds the transaction of this logical time. */
  blockOf(lt: bigint): Block;
  /** Every account with code, in the order in which they appeared. */
  readonly contracts: readonly Address[];
  /** Creates extra currencies on an account, with the next block. */
  issue(address: Address, currencies: ExtraCurrency): void;
  /** Changes an account's data with the next block, without a transaction. `change` sees what that block has done so far. */
  rewrite(address: Address, change: (data: Cell | null) => Cell): void;
  /** Puts an account on the chain with the next block, in place of what stands there. */
  put(account: NewAccount, script?: Script): void;
  /** Lets TypeScript answer for an account from now on. */
  script(address: Address, script: Script): void;
  /** Makes a scripted account send messages in the next block, or so many later, and replaces its data if given. */
  act(address: Address, action: Action, lateBy?: number): void;
}

export class NotAccepted extends Error {
  constructor(
    message: string,
    readonly exitCode: number | null,
  ) {
    super(message);
  }
}
