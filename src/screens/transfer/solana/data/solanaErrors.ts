import { z } from 'zod';
import { sanitizeErrorData } from '@/core/sanitizeErrorData';
import { t } from '@/i18n/t';
import { RpcError } from '@/solana/rpc';
import { TOKEN_PROGRAM } from '@/solana/tokenAccounts';
import { solText } from './solText';

interface Facts {
  /** Another endpoint may do better. */
  isNetworkError?: boolean;
  /** What a transfer of SOL lacks. */
  lamportsNeeded?: bigint;
  /** The lamports that a new account has to hold. */
  rentNeeded?: bigint;
  /** As they came, for the error log. */
  logs?: string[];
}

/**
 * A failure in the app's own words. What nodes and programs say is never part of them: a program logs what it is given, and
 * whoever built the transaction would speak in the wallet's name.
 */
export class SendSolanaTransactionError extends Error {
  readonly isNetworkError?: boolean;
  readonly lamportsNeeded?: bigint;
  readonly rentNeeded?: bigint;
  readonly logs?: string[];

  constructor(text: string, facts: Facts = {}) {
    super(sanitizeErrorData(text));
    this.name = 'SendSolanaTransactionError';
    this.isNetworkError = facts.isNetworkError;
    this.lamportsNeeded = facts.lamportsNeeded;
    this.rentNeeded = facts.rentNeeded;
    this.logs = facts.logs;
  }
}

/** Whether it says nothing of the transaction, so that another endpoint may do better. */
export const isNetworkFailure = (error: unknown): boolean =>
  error instanceof SendSolanaTransactionError && !!error.isNetworkError;

/** What nodes and programs say. */
export const SolanaErrorKey = {
  InsufficientFundsForFee: 'insufficient funds for fee',
  InsufficientLamports: 'insufficient lamports',
  AccountNotInitialized: 'attempt to debit an account but found no record of a prior credit',
  BlockhashNotFound: 'blockhash not found',
  BlockhashExpired: 'blockhash expired',
  AccountNotFound: 'account not found',
  AccountDoesNotExist: 'account does not exist',
  CustomProgramError: 'custom program error',
  TransactionTooLarge: 'transaction too large',
  AlreadyProcessed: 'already been processed',
  DuplicateSignature: 'duplicate signature',
  NetworkRequestFailed: 'network request failed',
  ConnectionTimedOut: 'connection timed out',
  ConnectionRefused: 'connection refused',
  ConnectionReset: 'connection reset',
  ErrorProcessingInstruction: 'error processing instruction',
} as const;

/** Whether a text has one of these phrases, in any letter case. */
export const says = (text: string, ...keys: (keyof typeof SolanaErrorKey)[]): boolean =>
  keys.some((key) => text.toLowerCase().includes(SolanaErrorKey[key].toLowerCase()));

const failure = (text: string, logs: string[], facts?: Facts) =>
  new SendSolanaTransactionError(text, { ...facts, logs });

const payersRent = z.object({ InsufficientFundsForRent: z.object({ account_index: z.literal(0) }) });

/** Whether a node's `err` is the failure of this name, alone or with details. */
export const isErr = (err: unknown, name: string): boolean =>
  err === name || (typeof err === 'object' && err !== null && Object.hasOwn(err, name));

/** Whether an account that would keep less than its rent is the payer's own, which always comes first. */
export const isRentOfPayer = (err: unknown): boolean => payersRent.safeParse(err).success;

/** A transaction that a node has simulated or run, and that fails. */
export const transactionFailure = (err: unknown, logs: string[]): RpcError =>
  new RpcError('simulateTransaction', JSON.stringify(err), { err, logs });

export const isAlreadyProcessed = ({ message, facts }: RpcError): boolean =>
  facts.err === 'AlreadyProcessed' || says(message, 'AlreadyProcessed', 'DuplicateSignature');

/** The node doesn't know the block hash, or no longer. */
export const hasExpired = ({ message, facts }: RpcError): boolean =>
  facts.err === 'BlockhashNotFound' || says(message, 'BlockhashNotFound', 'BlockhashExpired');

/** Codes of JSON-RPC by which a node refuses what it is asked for. */
const REFUSALS = new Set([-32002, -32003, -32006, -32600, -32602, -32700]);
const BUSY = -32429;
/** By these it says that it can't serve: it is behind, has been asked too often, or lacks the method. Another one may. */
const INABILITIES = new Set([-32005, -32016, -32601, BUSY]);

/**
 * The node may have got the request, and done what it asked for. Only what proves that it has passed nothing on is a refusal:
 * gateways say "Internal error" of what is on its way.
 */
export const isUnclear = ({ facts: { status, code = 0 } }: RpcError): boolean =>
  status !== 429 && !REFUSALS.has(code) && !INABILITIES.has(code);

export const networkFailure = (
  kind:
    | 'networkRequestFailed'
    | 'connectionTimeout'
    | 'connectionRefused'
    | 'connectionReset'
    | 'rateLimited'
    | 'blockhashExpired',
) => new SendSolanaTransactionError(t(`transfer.solana.error.${kind}`), { isNetworkError: true });

/** What says nothing of the transaction is the node's own trouble. */
function mapNetworkError(error: RpcError): Error {
  const { message, facts } = error;
  const { silence, status = 0, code = 0, err } = facts;
  if (status === 429 || code === BUSY) return networkFailure('rateLimited');
  if (silence === 'timeout' || says(message, 'ConnectionTimedOut')) return networkFailure('connectionTimeout');
  if (says(message, 'ConnectionRefused')) return networkFailure('connectionRefused');
  if (says(message, 'ConnectionReset')) return networkFailure('connectionReset');
  const isBarred = status === 401 || status === 403 || status >= 500;
  const isOfTransaction = err !== undefined || (REFUSALS.has(code) && !isBarred);
  return isOfTransaction && !says(message, 'NetworkRequestFailed') ? error : networkFailure('networkRequestFailed');
}

/**
 * Puts a failed call into words. What has them already, and what no rule knows, comes back as it is. Of the logs only the
 * runtime's own lines count: those of programs begin with "Program log: ", and must not choose what the app says.
 */
export function mapSolanaError(error: unknown): unknown {
  if (!(error instanceof RpcError)) return error;
  const { message, method, facts } = error;
  const { err, logs = [] } = facts;
  const isRefusal = !facts.silence && (method === 'sendTransaction' || method === 'simulateTransaction');

  if (hasExpired(error)) {
    return failure(t('transfer.solana.error.blockhashExpired'), logs, { isNetworkError: true });
  }
  if (says(message, 'AccountNotFound', 'AccountDoesNotExist')) {
    return failure(t('transfer.solana.error.accountNotFound'), logs);
  }
  if (err === 'InsufficientFundsForFee' || says(message, 'InsufficientFundsForFee')) {
    return failure(t('transfer.solana.error.insufficientFundsForFee'), logs);
  }
  if (says(message, 'TransactionTooLarge')) return failure(t('transfer.solana.error.transactionTooLarge'), logs);
  if (isAlreadyProcessed(error)) return failure(t('transfer.solana.error.duplicateTransaction'), logs);

  if (isErr(err, 'InsufficientFundsForRent')) {
    const text = isRentOfPayer(err) ? 'insufficientLamports' : 'insufficientFundsForRentTitle';
    return failure(t(`transfer.solana.error.${text}`), logs);
  }

  const isOfInstruction = isErr(err, 'InstructionError') || says(message, 'ErrorProcessingInstruction');
  if (isRefusal && isOfInstruction && logs.length > 0) return instructionFailure(error, logs);
  if (!isRefusal && says(message, 'CustomProgramError')) return programFailure(codeOf(error) ?? 'unknown', logs);
  // The node's "AccountNotFound" is about the payer, who has no SOL.
  const isShort = err === 'AccountNotFound' || says(message, 'InsufficientLamports', 'AccountNotInitialized');
  if (isShort || logs.some((line) => line.startsWith('Transfer: insufficient lamports '))) {
    return failure(t('transfer.solana.error.insufficientLamports'), logs);
  }
  return mapNetworkError(error);
}

export const lackOfLamports = (lamportsNeeded: bigint, logs: string[] = []): SendSolanaTransactionError => {
  const amount = solText(lamportsNeeded);
  return failure(t('transfer.solana.error.insufficientLamportsWithAmount', { amount }), logs, { lamportsNeeded });
};

function instructionFailure(error: RpcError, logs: string[]): SendSolanaTransactionError {
  const shortfall = logs.map((line) => /^Transfer: insufficient lamports (\d+), need (\d+)$/.exec(line)).find(Boolean);
  const [, has = '0', needs = '0'] = shortfall ?? [];
  const lack = BigInt(needs) - BigInt(has);
  if (lack > 0n) return lackOfLamports(lack, logs);
  if (logs.includes(`Program ${TOKEN_PROGRAM} failed: custom program error: 0x1`)) {
    return failure(t('transfer.solana.error.insufficientTokenFunds'), logs);
  }
  const code = codeOf(error);
  return code ? programFailure(code, logs) : failure(t('transfer.solana.error.unknownError'), logs);
}

const customErr = z.object({ InstructionError: z.tuple([z.number(), z.object({ Custom: z.int() })]) });

/** The number by which a program says why it failed, as the node has it: logs may name any other. */
function codeOf({ message, facts: { err } }: RpcError): string | undefined {
  const custom = customErr.safeParse(err).data?.InstructionError[1].Custom;
  if (custom !== undefined) return `0x${custom.toString(16)}`;
  return /custom program error:\s*(0x[0-9a-f]+|\d+)/i.exec(message)?.[1];
}

const programFailure = (code: string, logs: string[]) =>
  failure(t('transfer.solana.error.customProgramError', { code }), logs);

/** What the user reads of any failure: the app's own words alone. */
export function solanaErrorText(failure: unknown): string {
  const error = mapSolanaError(failure);
  return error instanceof SendSolanaTransactionError ? error.message : t('transfer.solana.error.unknownError');
}
