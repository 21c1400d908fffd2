import { z } from 'zod';
import type { Address } from '../address';
import { fromBase64, toBase64, toHex } from '../bytes';
import type { Cell } from '../cell/Cell';
import { type HttpAdapter, sendRequest } from '../client/http';
import type { TupleItem } from '../tlb/stack';
import {
  addressInformation,
  blockId,
  blockTransactions,
  getMethodResult,
  masterchainInfo,
  queryFees,
  type RawTransaction,
  sendAnswer,
  shardsAnswer,
  transaction,
} from './answers';
import { batchLoader } from './batchLoader';
import { serializeStack } from './stackCodec';
import { InMemoryCache, TypedCache } from './typedCache';

const clientVersion = '15.3.1';

export interface HttpApiOptions {
  /** Milliseconds for a whole request; 30000 when absent or 0. */
  timeout?: number;
  apiKey?: string;
  adapter?: HttpAdapter;
}

export interface TransactionsOptions {
  limit: number;
  /** Logical time (decimal) and hash (base64) of the transaction to start from. */
  lt?: string;
  hash?: string;
  /** Keeps the starting transaction in the answer. */
  inclusive?: boolean;
  /** Further fields are sent as they are. */
  [field: string]: unknown;
}

interface ShardKey {
  workchain: number;
  shard: string;
  seqno: number;
}

/** One POST for each call of the older JSON-RPC API. */
export class HttpApi {
  readonly endpoint: string;
  readonly #options: HttpApiOptions;
  readonly #cache = new InMemoryCache();
  readonly #shards: (seqno: number) => Promise<z.infer<typeof blockId>[]>;
  readonly #shardTransactions: (key: ShardKey) => Promise<z.infer<typeof blockTransactions>>;

  constructor(endpoint: string, options: HttpApiOptions = {}) {
    this.endpoint = endpoint;
    this.#options = options;

    const shardCache = new TypedCache(this.#cache, 'ton-shard', z.array(blockId), (seqno: number) => String(seqno));
    this.#shards = batchLoader(String, async (seqno: number) => {
      const known = shardCache.get(seqno);
      if (known) {
        return known;
      }
      const { shards } = await this.#call('shards', { seqno }, shardsAnswer);
      shardCache.set(seqno, shards);
      return shards;
    });

    const encodeShard = ({ workchain, shard, seqno }: ShardKey) => `${workchain}:${shard}:${seqno}`;
    const transactionCache = new TypedCache(this.#cache, 'ton-shard-tx', blockTransactions, encodeShard);
    this.#shardTransactions = batchLoader(encodeShard, async (key: ShardKey) => {
      const known = transactionCache.get(key);
      if (known) {
        return known;
      }
      const { workchain, seqno, shard } = key;
      const answer = await this.#call('getBlockTransactions', { workchain, seqno, shard }, blockTransactions);
      transactionCache.set(key, answer);
      return answer;
    });
  }

  getAddressInformation(address: Address) {
    return this.#call('getAddressInformation', { address: address.toString() }, addressInformation);
  }

  async getTransactions(address: Address, options: TransactionsOptions): Promise<RawTransaction[]> {
    const { inclusive, ...fields } = options;
    const startsAfter = options.hash !== undefined && options.lt !== undefined && inclusive !== true;
    const limit = startsAfter ? options.limit + 1 : options.limit;
    const params = {
      address: address.toString(),
      ...fields,
      limit,
      ...(options.hash !== undefined && { hash: toHex(fromBase64(options.hash)) }),
    };
    const found = await this.#call('getTransactions', params, z.array(transaction));
    return found.slice(startsAfter ? 1 : 0, limit);
  }

  getMasterchainInfo() {
    return this.#call('getMasterchainInfo', {}, masterchainInfo);
  }

  getShards(seqno: number) {
    return this.#shards(seqno);
  }

  getBlockTransactions(workchain: number, seqno: number, shard: string) {
    return this.#shardTransactions({ workchain, seqno, shard });
  }

  /** `hash` is base64. */
  async getTransaction(address: Address, lt: string, hash: string): Promise<RawTransaction | null> {
    const params = { address: address.toString(), lt, hash: toHex(fromBase64(hash)), limit: 1 };
    const found = await this.#call('getTransactions', params, z.array(transaction));
    return found.find(({ transaction_id: id }) => id.lt === lt && id.hash === hash) ?? null;
  }

  callGetMethod(address: Address, method: string, stack: TupleItem[]) {
    const params = { address: address.toString(), method, stack: serializeStack(stack) };
    return this.#call('runGetMethod', params, getMethodResult);
  }

  async sendBoc(boc: Uint8Array): Promise<void> {
    await this.#call('sendBoc', { boc: toBase64(boc) }, sendAnswer);
  }

  estimateFee(
    address: Address,
    args: { body: Cell; initCode: Cell | null; initData: Cell | null; ignoreSignature: boolean },
  ) {
    const params = {
      address: address.toString(),
      body: args.body.toBase64(),
      init_data: args.initData?.toBase64() ?? '',
      init_code: args.initCode?.toBase64() ?? '',
      ignore_chksig: args.ignoreSignature,
    };
    return this.#call('estimateFee', params, queryFees);
  }

  tryLocateResultTx(source: Address, destination: Address, createdLt: string) {
    return this.#locate('tryLocateResultTx', source, destination, createdLt);
  }

  tryLocateSourceTx(source: Address, destination: Address, createdLt: string) {
    return this.#locate('tryLocateSourceTx', source, destination, createdLt);
  }

  #locate(method: string, source: Address, destination: Address, createdLt: string) {
    const params = { source: source.toString(), destination: destination.toString(), created_lt: createdLt };
    return this.#call(method, params, transaction);
  }

  async #call<T>(method: string, params: unknown, layout: z.ZodType<T>): Promise<T> {
    const { apiKey, adapter, timeout } = this.#options;
    const { status, body } = await sendRequest(
      {
        url: this.endpoint,
        method: 'POST',
        headers: {
          'Content-Type': 'application/json',
          'X-Ton-Client-Version': clientVersion,
          ...(apiKey && { 'X-API-Key': apiKey }),
        },
        body: JSON.stringify({ id: '1', jsonrpc: '2.0', method, params }),
      },
      { timeout: timeout || 30_000, httpAdapter: adapter },
    );
    const answer = z.object({ ok: z.literal(true), result: z.unknown() }).safeParse(body);
    if (status !== 200 || !answer.success) {
      throw new Error(`Received error: ${JSON.stringify(body)}`);
    }
    const result = layout.safeParse(answer.data.result);
    if (!result.success) {
      throw new Error(`Malformed response: ${z.flattenError(result.error).formErrors.join(', ')}`);
    }
    return result.data;
  }
}
