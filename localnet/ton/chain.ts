import type { Address } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import type { TupleItem } from '@/ton/tlb/stack';
import type { NetworkName } from '../world';

export interface AccountState {
  address: Address;
  type: 'uninit' | 'active' | 'frozen';
  balance: bigint;
  /** Extra currencies: amount by id. */
  currencies: Map<number, bigint>;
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

/** One TON network. Reads name a block; without one, they take the newest that was announced. */
export interface Chain {
  readonly network: NetworkName;
  readonly newest: Block;
  /** Accepts an external message for the next block, or throws `NotAccepted`. */
  send(message: Cell): void;
  makeBlock(): Block;
  /** True while a message waits for a block. */
  readonly isBusy: boolean;
  account(address: Address, seqno?: number): AccountState;
  run(address: Address, method: string, args: TupleItem[], seqno?: number): { exitCode: number; stack: TupleItem[] };
  /** Transaction cells, newest first, from the one that is named. */
  transactions(address: Address, lt: bigint, hash: Uint8Array, count: number): Cell[];
}

export class NotAccepted extends Error {
  constructor(
    message: string,
    readonly exitCode: number | null,
  ) {
    super(message);
  }
}
