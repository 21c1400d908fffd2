/*
 * Runs a message or a get-method through the emulator against a single account, handed in by the
 * caller. Cells cross to the emulator as base64 and come back parsed. Nothing is kept between
 * calls here: the caller passes on the account that an accepted run returns.
 */
import type { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { parseResult, serializeStack, type TupleItem } from '@/ton/tlb/stack';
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
  // The logical time passed in is 1 on each call, so it does not tell successive runs apart.
  const result = theEmulator().transact({ account: account.toBase64(), message: message.toBase64(), time, lt: 1n });
  if (!result.accepted) return result;
  return { accepted: true, account: Cell.fromBase64(result.account), transaction: Cell.fromBase64(result.transaction) };
}

export function runMethod(address: Address, account: Cell, method: string, args: TupleItem[], time: number) {
  // The code is taken out and checked because an account may have none, while a get-method cannot
  // run without it.
  const { code, ...state } = readAccount(address, account);
  if (!code) throw new Error('No contract stands at this account');
  return runMethodOf({ ...state, code }, method, args, time);
}

type ContractState = Pick<AccountState, 'address' | 'data' | 'balance'> & { code: Cell };

export function runMethodOf(
  { address, code, data, balance }: ContractState,
  method: string,
  args: TupleItem[],
  time: number,
) {
  const { exitCode, stack } = theEmulator().get({
    code: code.toBase64(),
    data: (data ?? Cell.EMPTY).toBase64(),
    address: address.toRawString(),
    method,
    stack: serializeStack(args).toBase64(),
    time,
    balance,
  });
  // The exit code is handed on unchecked, so callers must look at it before they rely on the
  // stack. The unparsed base64 stack goes along as raw.
  return { exitCode, stack: parseResult(Cell.fromBase64(stack)), raw: stack };
}
