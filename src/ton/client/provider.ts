import type { Address } from '../address';
import { equalBytes, fromBase64 } from '../bytes';
import { beginCell } from '../cell/Builder';
import { toNano } from '../coins';
import { commentBody } from '../comment';
import { external, storeMessage } from '../tlb/message';
import type { TupleItem } from '../tlb/stack';
import type { Transaction } from '../tlb/transaction';
import { openContract } from './openContract';
import type {
  Contract,
  ContractInit,
  ContractProvider,
  ContractState,
  InternalArguments,
  Sender,
  SenderArguments,
} from './provider.types';
import type { TonClient4 } from './TonClient4';

/** The contract's method has run, and failed or isn't there. Any other error says nothing of the contract. */
export class ExitCodeError extends Error {
  constructor(exitCode: number) {
    super(`Exit code: ${exitCode}`);
    this.name = 'ExitCodeError';
  }
}

/** Binds one contract to the chain: at block `seqno`, or at the latest block of each read when that is null. */
export function contractProvider(
  client: TonClient4,
  seqno: number | null,
  address: Address,
  init: ContractInit | null,
): ContractProvider {
  const blockToRead = async () => seqno ?? (await client.getNewestBlock()).seqno;

  /** The initial state, if a message has to bring it along. That depends on the account now, at no earlier block. */
  const missingInit = async () => {
    const { seqno } = await client.getNewestBlock();
    return init && !(await client.isContractDeployed(seqno, address)) ? init : null;
  };

  return {
    async getState(): Promise<ContractState> {
      const { account } = await client.getAccount(await blockToRead(), address);
      return {
        balance: BigInt(account.balance.coins),
        extracurrency: Object.fromEntries(
          Object.entries(account.balance.currencies).map(([id, amount]) => [Number(id), BigInt(amount)]),
        ),
        last: account.last && { lt: BigInt(account.last.lt), hash: fromBase64(account.last.hash) },
        state: decodeState(account.state),
      };
    },

    async get(name: string, args: TupleItem[]) {
      if (typeof name !== 'string') {
        throw new Error('Method name must be a string for TonClient4 provider');
      }
      const { exitCode, reader } = await client.runMethod(await blockToRead(), address, name, args);
      if (exitCode !== 0 && exitCode !== 1) {
        throw new ExitCodeError(exitCode);
      }
      return { stack: reader };
    },

    async external(body) {
      const message = external({ to: address, init: await missingInit(), body });
      await client.sendMessage(beginCell().storeWritable(storeMessage(message)).endCell().toBoc());
    },

    async internal(via: Sender, args: InternalArguments) {
      await via.send(internalArguments(address, await missingInit(), args));
    },

    open<T extends Contract>(contract: T) {
      return openContract(contract, (to, toInit) => contractProvider(client, seqno, to, toInit));
    },

    async getTransactions(of: Address, lt: bigint, hash: Uint8Array, limit?: number) {
      return readHistory(client, of, { lt, hash }, limit);
    },
  };
}

/** What a sender is asked to send for an internal message to `to`. */
export function internalArguments(to: Address, init: ContractInit | null, args: InternalArguments): SenderArguments {
  return {
    to,
    value: typeof args.value === 'string' ? toNano(args.value) : args.value,
    extracurrency: args.extracurrency,
    bounce: args.bounce ?? true,
    sendMode: args.sendMode,
    init,
    body: typeof args.body === 'string' ? commentBody(args.body) : args.body,
  };
}

function decodeState(state: Awaited<ReturnType<TonClient4['getAccount']>>['account']['state']): ContractState['state'] {
  switch (state.type) {
    case 'active':
      return {
        type: 'active',
        code: state.code ? fromBase64(state.code) : null,
        data: state.data ? fromBase64(state.data) : null,
      };
    case 'frozen':
      return { type: 'frozen', stateHash: fromBase64(state.stateHash) };
    case 'uninit':
      return { type: 'uninit' };
  }
}

/** Walks back page by page until there are `limit` transactions; without a limit, reads one page. */
async function readHistory(
  client: TonClient4,
  address: Address,
  start: { lt: bigint; hash: Uint8Array },
  limit: number | undefined,
): Promise<Transaction[]> {
  const result: Transaction[] = [];
  let cursor = start;
  const isCursor = (tx: Transaction) => tx.lt === cursor.lt && equalBytes(tx.hash, cursor.hash);

  while (limit === undefined || result.length < limit) {
    const page = (await client.getAccountTransactions(address, cursor.lt, cursor.hash)).map(({ tx }) => tx);
    // Each page begins with the transaction that it was asked for.
    if (result.length > 0 && page[0] && isCursor(page[0])) {
      page.shift();
    }
    const last = page.at(-1);
    if (!last || (result.length > 0 && isCursor(last))) {
      break;
    }
    result.push(...page);
    if (limit === undefined) {
      break;
    }
    cursor = last;
  }
  return limit === undefined ? result : result.slice(0, limit);
}
