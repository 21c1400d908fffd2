import { z } from 'zod';
import type { Address } from '../address';
import { fromBase64, toBase64, toUrlSafe } from '../bytes';
import { readBoc, writeBoc } from '../cell/boc';
import { Cell } from '../cell/Cell';
import { parseResult, serializeStack, type TupleItem, TupleReader } from '../tlb/stack';
import { loadTransaction, type Transaction } from '../tlb/transaction';
import {
  type AccountChangedInfo,
  type AccountInfo,
  type AccountLiteInfo,
  accountChangedInfo,
  accountInfo,
  accountLiteInfo,
  accountTransactionsInfo,
  type Block,
  type BlockRef,
  blockInfo,
  type ConfigInfo,
  configInfo,
  type LastBlockInfo,
  lastBlockInfo,
  type ParsedTransactionsInfo,
  parsedTransactionsInfo,
  type RunMethodAnswer,
  runMethodAnswer,
  type SendResult,
  sendResult,
} from './answers';
import { type HttpAdapter, type HttpRequest, sendRequest } from './http';
import { openContract } from './openContract';
import { contractProvider } from './provider';
import type { Contract, ContractInit, ContractProvider, OpenedContract } from './provider.types';

export interface TonClient4Options {
  /** Base URL without a trailing "/". */
  endpoint: string;
  /** Milliseconds for a whole request; 5000 when absent or 0. */
  timeout?: number;
  httpAdapter?: HttpAdapter;
  /** Receives every outgoing request and returns the one to send. */
  requestInterceptor?: (request: HttpRequest) => HttpRequest | Promise<HttpRequest>;
  /** The newest block that others have named. */
  knownBlock?: () => number | undefined;
}

export interface RunMethodResult extends RunMethodAnswer {
  /** The first return value comes first. */
  result: TupleItem[];
  reader: TupleReader;
}

/**
 * Client of the TON HTTP API, version 4. Every read names a masterchain block by its sequence number, so that all
 * answers about one block fit together. Nothing is cached or retried here.
 */
export class TonClient4 {
  readonly #options: TonClient4Options & { timeout: number };

  constructor(options: TonClient4Options) {
    this.#options = { ...options, timeout: options.timeout || 5000 };
  }

  async getLastBlock(): Promise<LastBlockInfo> {
    const answer = lastBlockInfo.safeParse(await this.#request('/block/latest'));
    if (!answer.success) {
      throw new Error(`Mailformed response: ${z.flattenError(answer.error).formErrors.join(', ')}`);
    }
    return answer.data;
  }

  /**
   * Where to read what holds now, with the node's time in Unix seconds: `getLastBlock` says what one server has, and one that
   * is behind would hide what has just come.
   */
  async getNewestBlock(): Promise<{ seqno: number; now: number }> {
    const { last, now } = await this.getLastBlock();
    return { seqno: Math.max(last.seqno, this.#options.knownBlock?.() ?? 0), now };
  }

  async getBlock(seqno: number): Promise<Block> {
    return presentBlock(await this.#read(blockInfo, `/block/${seqno}`));
  }

  /** The block of a moment, given in unix seconds. */
  async getBlockByUtime(utime: number): Promise<Block> {
    return presentBlock(await this.#read(blockInfo, `/block/utime/${utime}`));
  }

  async getAccount(seqno: number, address: Address): Promise<AccountInfo> {
    return this.#read(accountInfo, `/block/${seqno}/${address.toString()}`);
  }

  /** As `getAccount`, with the hashes of code and data in place of the cells. */
  async getAccountLite(seqno: number, address: Address): Promise<AccountLiteInfo> {
    return this.#read(accountLiteInfo, `/block/${seqno}/${address.toString()}/lite`);
  }

  async isContractDeployed(seqno: number, address: Address): Promise<boolean> {
    return (await this.getAccountLite(seqno, address)).account.state.type === 'active';
  }

  async isAccountChanged(seqno: number, address: Address, lt: bigint): Promise<AccountChangedInfo> {
    return this.#read(accountChangedInfo, `/block/${seqno}/${address.toString()}/changed/${lt}`);
  }

  /** One page of history: begins with the named transaction and goes back in time. */
  async getAccountTransactions(
    address: Address,
    lt: bigint,
    hash: Uint8Array,
  ): Promise<{ block: BlockRef; tx: Transaction }[]> {
    const path = `/account/${address.toString()}/tx/${lt}/${toUrlSafe(toBase64(hash))}`;
    const { blocks, boc } = await this.#read(accountTransactionsInfo, path);
    // A bag can't be without roots, so there is none to read where the history has ended.
    const roots = blocks.length > 0 ? readBoc(fromBase64(boc)) : [];
    return blocks.map((block, i) => {
      const root = roots[i];
      if (!root) {
        throw new Error(`Got ${roots.length} transactions for ${blocks.length} blocks`);
      }
      return { block, tx: loadTransaction(root.beginParse()) };
    });
  }

  async getAccountTransactionsParsed(
    address: Address,
    lt: bigint,
    hash: Uint8Array,
    count = 20,
  ): Promise<ParsedTransactionsInfo> {
    const path = `/account/${address.toString()}/tx/parsed/${lt}/${toUrlSafe(toBase64(hash))}?count=${count}`;
    return this.#read(parsedTransactionsInfo, path);
  }

  /** The chain configuration; with ids, only these parameters of it. */
  async getConfig(seqno: number, ids?: number[]): Promise<ConfigInfo> {
    // One path for one set of ids, whatever their order.
    const suffix = ids?.length ? `/${ids.map(String).sort().join(',')}` : '';
    return this.#read(configInfo, `/block/${seqno}/config${suffix}`);
  }

  /** Runs a get-method. Judging the exit code is the caller's part: 0 and 1 mean success. */
  async runMethod(seqno: number, address: Address, name: string, args?: TupleItem[]): Promise<RunMethodResult> {
    const suffix = args?.length ? `/${toUrlSafe(toBase64(writeBoc([serializeStack(args)], { crc32c: false })))}` : '';
    const path = `/block/${seqno}/${address.toString()}/run/${encodeURIComponent(name)}${suffix}`;
    const answer = await this.#read(runMethodAnswer, path);
    if (answer.block.seqno < seqno) throw new Error('The answer is of an older block');
    const result = answer.resultRaw === null ? [] : parseResult(Cell.fromBase64(answer.resultRaw));
    return { ...answer, result, reader: new TupleReader(result) };
  }

  /** Posts an external message, given as a bag of cells. */
  async sendMessage(boc: Uint8Array): Promise<SendResult> {
    return this.#read(sendResult, '/send', { boc: toBase64(boc) });
  }

  /** Follows the latest block. */
  open<T extends Contract>(contract: T): OpenedContract<T> {
    return openContract(contract, (address, init) => contractProvider(this, null, address, init));
  }

  openAt<T extends Contract>(seqno: number, contract: T): OpenedContract<T> {
    return openContract(contract, (address, init) => contractProvider(this, seqno, address, init));
  }

  /** Follows the latest block. */
  provider(address: Address, init?: ContractInit | null): ContractProvider {
    return contractProvider(this, null, address, init ?? null);
  }

  providerAt(seqno: number, address: Address, init?: ContractInit | null): ContractProvider {
    return contractProvider(this, seqno, address, init ?? null);
  }

  async #read<T>(layout: z.ZodType<T>, path: string, post?: unknown): Promise<T> {
    const answer = layout.safeParse(await this.#request(path, post));
    if (!answer.success) {
      throw new Error('Mailformed response');
    }
    return answer.data;
  }

  async #request(path: string, post?: unknown): Promise<unknown> {
    const { endpoint, requestInterceptor, timeout, httpAdapter } = this.#options;
    const headers = { Accept: 'application/json' };
    let request: HttpRequest =
      post === undefined
        ? { url: endpoint + path, method: 'GET', headers }
        : {
            url: endpoint + path,
            method: 'POST',
            headers: { ...headers, 'Content-Type': 'application/json' },
            body: JSON.stringify(post),
          };
    if (requestInterceptor) {
      request = await requestInterceptor(request);
    }
    return (await sendRequest(request, { timeout, httpAdapter })).body;
  }
}

function presentBlock(info: z.infer<typeof blockInfo>): Block {
  if (!info.exist) {
    throw new Error('Block is out of scope');
  }
  return info.block;
}
