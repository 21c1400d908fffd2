import type { Address } from '../address';
import type { Cell } from '../cell/Cell';
import type { ExtraCurrency } from '../tlb/currency';
import type { TupleItem, TupleReader } from '../tlb/stack';
import type { Transaction } from '../tlb/transaction';

/** The state that a contract is deployed with. */
export interface ContractInit {
  code: Cell;
  data: Cell;
}

export interface ContractState {
  /** Nanotons. */
  balance: bigint;
  /** Null when the API says nothing of them. */
  extracurrency: ExtraCurrency | null;
  last: { lt: bigint; hash: Uint8Array } | null;
  /** `code` and `data` are the bytes of a bag of cells each. */
  state:
    | { type: 'active'; code: Uint8Array | null; data: Uint8Array | null }
    | { type: 'uninit' }
    | { type: 'frozen'; stateHash: Uint8Array };
}

export interface SenderArguments {
  /** An address or its text. */
  to: Address | string;
  /** Nanotons, or decimal text in TON. */
  value: bigint | string;
  extracurrency?: ExtraCurrency | null;
  bounce?: boolean | null;
  sendMode?: number | null;
  init?: ContractInit | null;
  /** A text becomes a comment. */
  body?: Cell | string | null;
}

/** Sends internal messages: a wallet with its key. */
export interface Sender {
  readonly address?: Address;
  send(args: SenderArguments): Promise<void>;
}

export interface InternalArguments {
  /** Nanotons, or decimal text in TON. */
  value: bigint | string;
  extracurrency?: ExtraCurrency | null;
  /** True unless false is given. */
  bounce?: boolean | null;
  sendMode?: number | null;
  /** A text becomes a comment. */
  body?: Cell | string | null;
}

/** One contract on the chain: its address and, when it may still have to be deployed, its initial state. */
export interface ContractProvider {
  getState(): Promise<ContractState>;
  get(name: string, args: TupleItem[]): Promise<{ stack: TupleReader }>;
  external(body: Cell): Promise<void>;
  internal(via: Sender, args: InternalArguments): Promise<void>;
  open<T extends Contract>(contract: T): OpenedContract<T>;
  getTransactions(address: Address, lt: bigint, hash: Uint8Array, limit?: number): Promise<Transaction[]>;
}

/** Operations whose names begin with "get", "send" or "is" take a provider first. */
export interface Contract {
  readonly address: Address;
  readonly init?: ContractInit | null;
}

/** A contract whose operations have got their provider. */
export type OpenedContract<T> = {
  [K in keyof T]: K extends `get${string}` | `send${string}` | `is${string}`
    ? T[K] extends (provider: ContractProvider, ...args: infer Args) => infer Result
      ? (...args: Args) => Result
      : T[K]
    : T[K];
};
