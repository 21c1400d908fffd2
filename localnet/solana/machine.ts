import { createRequire } from 'node:module';
import type { FailedTransactionMetadata, LiteSVM } from 'litesvm';
import { Refusal } from '../service';

/** Null where the library has no build, as on Windows: the rest of the network runs without Solana. */
const library = (() => {
  try {
    return createRequire(import.meta.url)('litesvm') as typeof import('litesvm');
  } catch {
    return null;
  }
})();

export const hasMachine = library !== null;

/** By itself the machine would take only its newest block hash, so the chain checks those. */
export function createMachine(): LiteSVM {
  if (!library) throw new Refusal(503, "Solana's virtual machine doesn't run on this system");
  return new library.LiteSVM().withBlockhashCheck(false);
}

/** As a node writes it in JSON. */
export type TransactionError =
  | string
  | { InstructionError: [index: number, reason: string | { Custom: number }] }
  | { InsufficientFundsForRent: { account_index: number } };

/** The library gives numbers and classes; only its printed form has the node's names. */
export function errorOf(failure: FailedTransactionMetadata): TransactionError {
  const printed = /err: (.*?), meta: /s.exec(failure.toString())?.[1] ?? 'SanitizeFailure';
  const [, index, name = '', code] = /^InstructionError\((\d+), (\w+)(?:\((\d+)\))?/.exec(printed) ?? [];
  if (index) return { InstructionError: [Number(index), name === 'Custom' ? { Custom: Number(code) } : name] };
  const [, account] = /^InsufficientFundsForRent.*?(\d+)/.exec(printed) ?? [];
  return account ? { InsufficientFundsForRent: { account_index: Number(account) } } : printed;
}

const words = new Map([
  ['AccountNotFound', 'Attempt to debit an account but found no record of a prior credit.'],
  ['AlreadyProcessed', 'This transaction has already been processed'],
  ['BlockhashNotFound', 'Blockhash not found'],
  ['InsufficientFundsForFee', 'Insufficient funds for fee'],
  ['InvalidAccountForFee', 'This account may not be used to pay transaction fees'],
  ['ProgramAccountNotFound', 'Attempt to load a program that does not exist'],
  ['InvalidProgramForExecution', 'This program may not be used for executing instructions'],
  ['InsufficientFunds', 'insufficient funds for instruction'],
  ['InvalidAccountData', 'invalid account data for instruction'],
  ['IncorrectProgramId', 'incorrect program id for instruction'],
  ['MissingRequiredSignature', 'missing required signature for instruction'],
]);

/** What a node says of an error. */
export function wordsOf(error: TransactionError): string {
  if (typeof error === 'string') return words.get(error) ?? error;
  if ('InsufficientFundsForRent' in error) {
    return `Transaction results in an account (${error.InsufficientFundsForRent.account_index}) with insufficient funds for rent`;
  }
  const [index, reason] = error.InstructionError;
  const why = typeof reason === 'string' ? wordsOf(reason) : `custom program error: 0x${reason.Custom.toString(16)}`;
  return `Error processing Instruction ${index}: ${why}`;
}
