import { fromHex } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import type { Message } from '@/ton/tlb/message';
import type { TupleItem } from '@/ton/tlb/stack';
import type { AccountState } from './chain';

/**
 * The code of accounts whose own code we don't have. It keeps what it receives. An external message whose body holds an
 * out-list and new data makes it send those messages and store that data, so TypeScript decides what happens, and the
 * chain still pays and delivers.
 */
export const scriptedCode = beginCell().storeBytes(fromHex('9ad401ed55d430ed54f800e0')).endCell();

export const isScripted = (code: Cell): boolean => code.equals(scriptedCode);

export interface Sending {
  message: Message;
  /** Send mode; 1 (fees paid apart) if absent. */
  mode?: number;
}

export interface Action {
  messages?: Sending[];
  data?: Cell;
}

/** What TypeScript does for an account. An account with code of its own keeps the get-methods that are not named here. */
export interface Script {
  /** Get-methods, by name. `time` is the block's, in unix seconds. */
  methods?: Record<string, (args: TupleItem[], state: AccountState, time: number) => TupleItem[]>;
  /** Stored data that follows from the time alone. */
  data?: (time: number) => Cell;
  /** Called for each message that arrived; what it gives happens in the next block. */
  receive?: (message: Message, time: number) => Action | undefined;
}
