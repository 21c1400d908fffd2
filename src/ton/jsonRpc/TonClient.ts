import { Address } from '../address';
import { fromBase64 } from '../bytes';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { HttpAdapter } from '../client/http';
import { openContract } from '../client/openContract';
import type { Contract, ContractInit, ContractProvider, OpenedContract } from '../client/provider.types';
import { external, type Message, storeMessage } from '../tlb/message';
import type { TupleItem } from '../tlb/stack';
import { loadTransaction, type Transaction } from '../tlb/transaction';
import type { RawTransaction } from './answers';
import { HttpApi, type TransactionsOptions } from './HttpApi';
import { contractProvider } from './provider';
import { parseStack } from './stackCodec';

export interface TonClientOptions {
  endpoint: string;
  /** Milliseconds. */
  timeout?: number;
  apiKey?: string;
  httpAdapter?: HttpAdapter;
}

/** Client of the older JSON-RPC API. Accounts, get-methods and sends always work on the latest state. */
export class TonClient {
  readonly parameters: { readonly endpoint: string };
  readonly #api: HttpApi;

  constructor({ endpoint, timeout, apiKey, httpAdapter }: TonClientOptions) {
    this.parameters = { endpoint };
    this.#api = new HttpApi(endpoint, { timeout, apiKey, adapter: httpAdapter });
  }

  async getBalance(address: Address): Promise<bigint> {
    return (await this.getContractState(address)).balance;
  }

  async runMethod(address: Address, name: string, stack: TupleItem[] = []) {
    const { gas_used, exit_code, stack: answer } = await this.#api.callGetMethod(address, name, stack);
    if (exit_code !== 0) {
      throw new Error(`Unable to execute get method. Got exit_code: ${exit_code}`);
    }
    return { gas_used, stack: parseStack(answer) };
  }

  callGetMethod(address: Address, name: string, stack: TupleItem[] = []) {
    return this.runMethod(address, name, stack);
  }

  async runMethodWithError(address: Address, name: string, stack: TupleItem[] = []) {
    const { gas_used, exit_code, stack: answer } = await this.#api.callGetMethod(address, name, stack);
    return { gas_used, exit_code, stack: parseStack(answer) };
  }

  callGetMethodWithError(address: Address, name: string, stack: TupleItem[] = []) {
    return this.runMethodWithError(address, name, stack);
  }

  async getTransactions(address: Address, options: TransactionsOptions): Promise<Transaction[]> {
    return (await this.#api.getTransactions(address, options)).map(decodeTransaction);
  }

  /** `lt` is decimal, `hash` base64. */
  async getTransaction(address: Address, lt: string, hash: string): Promise<Transaction | null> {
    const found = await this.#api.getTransaction(address, lt, hash);
    return found && decodeTransaction(found);
  }

  async tryLocateResultTx(source: Address, destination: Address, createdLt: string): Promise<Transaction> {
    return decodeTransaction(await this.#api.tryLocateResultTx(source, destination, createdLt));
  }

  async tryLocateSourceTx(source: Address, destination: Address, createdLt: string): Promise<Transaction> {
    return decodeTransaction(await this.#api.tryLocateSourceTx(source, destination, createdLt));
  }

  async getMasterchainInfo() {
    const { init, last } = await this.#api.getMasterchainInfo();
    return { workchain: init.workchain, shard: last.shard, initSeqno: init.seqno, latestSeqno: last.seqno };
  }

  async getWorkchainShards(seqno: number) {
    const shards = await this.#api.getShards(seqno);
    return shards.map((block) => ({ workchain: block.workchain, shard: block.shard, seqno: block.seqno }));
  }

  async getShardTransactions(workchain: number, seqno: number, shard: string) {
    const { incomplete, transactions } = await this.#api.getBlockTransactions(workchain, seqno, shard);
    if (incomplete) {
      throw new Error('Unsupported');
    }
    return transactions.map(({ account, lt, hash }) => ({ account: Address.parse(account), lt, hash }));
  }

  async sendMessage(message: Message): Promise<void> {
    await this.sendFile(beginCell().storeWritable(storeMessage(message)).endCell().toBoc());
  }

  async sendFile(boc: Uint8Array): Promise<void> {
    await this.#api.sendBoc(boc);
  }

  estimateExternalMessageFee(
    address: Address,
    args: { body: Cell; initCode: Cell | null; initData: Cell | null; ignoreSignature: boolean },
  ) {
    return this.#api.estimateFee(address, args);
  }

  async sendExternalMessage(contract: Contract, body: Cell): Promise<void> {
    const isInitMissing = contract.init && !(await this.isContractDeployed(contract.address));
    await this.sendMessage(external({ to: contract.address, init: isInitMissing ? contract.init : null, body }));
  }

  async isContractDeployed(address: Address): Promise<boolean> {
    return (await this.getContractState(address)).state === 'active';
  }

  async getContractState(address: Address) {
    const info = await this.#api.getAddressInformation(address);
    const { lt, hash } = info.last_transaction_id;
    const { workchain, shard, seqno } = info.block_id;
    return {
      balance: BigInt(info.balance),
      extra_currencies: info.extra_currencies,
      state: info.state,
      code: info.code ? fromBase64(info.code) : null,
      data: info.data ? fromBase64(info.data) : null,
      lastTransaction: lt === '0' ? null : { lt, hash },
      blockId: { workchain, shard, seqno },
      timestamp: info.sync_utime,
    };
  }

  open<T extends Contract>(contract: T): OpenedContract<T> {
    return openContract(contract, (address, init) => contractProvider(this, address, init));
  }

  provider(address: Address, init?: ContractInit | null): ContractProvider {
    return contractProvider(this, address, init ?? null);
  }
}

function decodeTransaction({ data }: RawTransaction): Transaction {
  return loadTransaction(Cell.fromBase64(data).beginParse());
}
