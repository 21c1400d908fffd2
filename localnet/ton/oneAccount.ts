import type { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { parseStack, serializeStack, type TupleItem } from '@/ton/tlb/stack';
import { readAccount } from './account';
import type { AccountState } from './chain';
import { type Refused, theEmulator } from './emulator';

export interface Ran {
  accepted: true;
  /** The account afterwards, for the next call. */
  account: Cell;
  transaction: Cell;
}

/**
 * Runs one message against one account, without a chain around it:
 *
 *     let account = writeAccount({ address, balance: 10n ** 9n });
 *     const result = runMessage(account, message, now);
 *     if (result.accepted) account = result.account;
 */
export function runMessage(account: Cell, message: Cell, time: number): Ran | Refused {
  const result = theEmulator().transact({ account: account.toBase64(), message: message.toBase64(), time, lt: 1n });
  if (!result.accepted) return result;
  return { accepted: true, account: Cell.fromBase64(result.account), transaction: Cell.fromBase64(result.transaction) };
}

export function runMethod(address: Address, account: Cell, method: string, args: TupleItem[], time: number) {
  const state: AccountState = readAccount(address, account);
  if (!state.code) throw new Error('No contract stands at this account');
  const { exitCode, stack } = theEmulator().get({
    code: state.code.toBase64(),
    data: (state.data ?? Cell.EMPTY).toBase64(),
    address: address.toRawString(),
    method,
    stack: serializeStack(args).toBase64(),
    time,
    balance: state.balance,
  });
  return { exitCode, stack: parseStack(Cell.fromBase64(stack)) };
}
