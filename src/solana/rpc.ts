import { z } from 'zod';
import { fromBase64, toBase64 } from '@/ton/bytes';
import { type HttpAdapter, HttpError, sendRequest } from '@/ton/client/http';
import { isSolanaAddress } from './address';
import type { WireTransaction } from './order';

const TIMEOUT_MS = 15_000;

interface RpcFacts {
  /** Why there is no answer: none in time, no connection, or something that no node would say. */
  silence?: 'timeout' | 'unreachable' | 'malformed';
  /** Of HTTP, when it is outside 200 to 299. */
  status?: number;
  /** Of JSON-RPC. */
  code?: number;
  /** Why a transaction failed, as the node's JSON. */
  err?: unknown;
  logs?: string[];
}

/** Whatever goes wrong with a call. Where the server said something, that is the message. */
export class RpcError extends Error {
  readonly method: string;
  readonly facts: RpcFacts;

  constructor(method: string, message: string, facts: RpcFacts) {
    super(message);
    this.name = 'RpcError';
    this.method = method;
    this.facts = facts;
  }
}

const logs = z.array(z.string()).nullish();
/** The slot is the newest that the node had seen. */
const withContext = <Value extends z.ZodType>(value: Value) =>
  z.object({ context: z.object({ slot: z.number() }), value });

const resultSchema = z.object({ result: z.json() });
const refusalSchema = z.object({
  error: z.object({
    code: z.number().optional(),
    message: z.string(),
    data: z.object({ err: z.unknown().optional(), logs }).optional().catch(undefined),
  }),
});

const blockhashSchema = z.object({ blockhash: z.string().refine(isSolanaAddress), lastValidBlockHeight: z.number() });
export interface Blockhash extends z.infer<typeof blockhashSchema> {
  /** At which a node called it valid. */
  slot?: number;
}

const accountSchema = z.object({
  // Some hold more than 2^53, which `z.int` refuses. There it is rounded.
  lamports: z.number().nonnegative().multipleOf(1),
  owner: z.string(),
  executable: z.boolean(),
  data: z.tuple([z.base64(), z.literal('base64')]),
});
export interface AccountInfo {
  lamports: bigint;
  /** The program that it belongs to. */
  owner: string;
  /** It is itself a program. */
  isProgram: boolean;
  data: Uint8Array;
}

const statusSchema = z.object({
  /** Null when it ran without a fault. */
  err: z.json(),
  /** In which it ran. */
  slot: z.number(),
  confirmationStatus: z.enum(['processed', 'confirmed', 'finalized']).nullish(),
});
export type SignatureStatus = z.infer<typeof statusSchema>;

/** Unless they are asked for this, nodes tell what was true 32 slots ago. */
const confirmed = { commitment: 'confirmed' };
const inBase64 = { ...confirmed, encoding: 'base64' };
const ofAnyVersion = { ...inBase64, maxSupportedTransactionVersion: 0 };

/** A client of one node. It tells what is confirmed, and repeats no call. All raise `RpcError`. */
export function createSolanaRpc(url: string, options: { httpAdapter?: HttpAdapter; timeout?: number } = {}) {
  const { httpAdapter, timeout = TIMEOUT_MS } = options;

  async function call<Result>(method: string, params: unknown[], schema: z.ZodType<Result>): Promise<Result> {
    const body = JSON.stringify({ jsonrpc: '2.0', id: 1, method, params });
    const answer = await sendRequest(
      { url, method: 'POST', headers: { 'Content-Type': 'application/json' }, body },
      { timeout, httpAdapter },
    ).catch((error: unknown) => {
      throw failureOf(method, error);
    });
    const result = schema.safeParse(resultSchema.safeParse(answer.body).data?.result);
    if (result.success) return result.data;
    throw refusalIn(method, answer.body) ?? new RpcError(method, 'Invalid response', { silence: 'malformed' });
  }

  return {
    async getLatestBlockhash(): Promise<Blockhash> {
      const { value, context } = await call('getLatestBlockhash', [confirmed], withContext(blockhashSchema));
      return { ...value, slot: context.slot };
    },

    /** A node that hasn't seen `minContextSlot` refuses to answer. */
    async isBlockhashValid(blockhash: string, minContextSlot?: number): Promise<{ isValid: boolean; slot: number }> {
      const params = [blockhash, { ...confirmed, minContextSlot }];
      const { value, context } = await call('isBlockhashValid', params, withContext(z.boolean()));
      return { isValid: value, slot: context.slot };
    },

    async getAccountInfo(address: string): Promise<AccountInfo | null> {
      const schema = withContext(accountSchema.nullable());
      const { value } = await call('getAccountInfo', [address, inBase64], schema);
      if (!value) return null;
      const { lamports, owner, executable: isProgram, data } = value;
      return { lamports: BigInt(lamports), owner, isProgram, data: fromBase64(data[0]) };
    },

    /** In lamports, for a transaction's message. Null when its block hash has expired. */
    async getFeeForMessage(message: Uint8Array): Promise<bigint | null> {
      const schema = withContext(z.int().nonnegative().nullable());
      const { value } = await call('getFeeForMessage', [toBase64(message), confirmed], schema);
      return value === null ? null : BigInt(value);
    },

    /** In lamports, for an account with so many bytes of data. */
    getMinimumBalanceForRentExemption: async (bytes: number): Promise<bigint> =>
      BigInt(await call('getMinimumBalanceForRentExemption', [bytes], z.int())),

    /** It needs no signatures. `err` is null when it would run. */
    async simulateTransaction(transaction: WireTransaction): Promise<{ err: unknown; logs: string[] }> {
      const schema = withContext(z.object({ err: z.json(), logs }));
      const { value } = await call('simulateTransaction', [toBase64(transaction), inBase64], schema);
      return { err: value.err, logs: value.logs ?? [] };
    },

    async sendTransaction(transaction: WireTransaction): Promise<void> {
      const options = { encoding: 'base64', preflightCommitment: 'confirmed' };
      await call('sendTransaction', [toBase64(transaction), options], z.string());
    },

    /** Null when the node knows nothing of it, in its whole history. */
    async getSignatureStatus(signature: string): Promise<{ status: SignatureStatus | null; slot: number }> {
      const schema = withContext(z.tuple([statusSchema.nullable()]));
      const params = [[signature], { searchTransactionHistory: true }];
      const { value, context } = await call('getSignatureStatuses', params, schema);
      return { status: value[0], slot: context.slot };
    },

    /** Of the newest thousand transactions that name an address, those that went through. */
    async getSignaturesForAddress(address: string): Promise<string[]> {
      const schema = z.array(z.object({ signature: z.string(), err: z.json() }));
      const found = await call('getSignaturesForAddress', [address, confirmed], schema);
      return found.flatMap(({ signature, err }) => (err === null ? signature : []));
    },

    /** The slot from which on the node has its history. What is older it doesn't know, or no longer. */
    getFirstAvailableBlock: (): Promise<number> => call('getFirstAvailableBlock', [], z.int()),

    /** One that landed, in Base64. Raises when the node doesn't have it. */
    async getTransaction(signature: string): Promise<string> {
      const schema = z.object({ transaction: z.tuple([z.base64(), z.literal('base64')]) });
      return (await call('getTransaction', [signature, ofAnyVersion], schema)).transaction[0];
    },

    /** What the programs of a transaction that landed have logged. */
    async getLogs(signature: string): Promise<string[]> {
      const schema = z.object({ meta: z.object({ logMessages: logs }).nullish() }).nullable();
      return (await call('getTransaction', [signature, ofAnyVersion], schema))?.meta?.logMessages ?? [];
    },
  };
}

export type SolanaRpc = ReturnType<typeof createSolanaRpc>;

function refusalIn(method: string, body: unknown, status?: number): RpcError | null {
  const refusal = refusalSchema.safeParse(body).data?.error;
  if (!refusal) return null;
  const { message, code, data } = refusal;
  return new RpcError(method, message, { status, code, err: data?.err, logs: data?.logs ?? undefined });
}

function failureOf(method: string, error: unknown): RpcError {
  if (error instanceof HttpError) {
    const { status, body, message } = error;
    if (status === null) return new RpcError(method, message, { silence: 'timeout' });
    return refusalIn(method, body, status) ?? new RpcError(method, message, { status });
  }
  const reasons = error instanceof Error ? [error.message, error.cause] : [error];
  return new RpcError(method, reasons.filter(Boolean).map(String).join(': '), { silence: 'unreachable' });
}
