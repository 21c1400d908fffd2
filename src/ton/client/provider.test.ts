/*
 * Checks how a provider and an opened contract turn calls into HTTP requests and decode the
 * answers, without a network. fakeHttp answers from a table keyed by method and path and records
 * the requests, so a test can assert both the result and which blocks were read. Providers made
 * with providerAt or openAt name their block in the path; the others first ask for the latest one,
 * which is block 100 here. Paging is checked apart from HTTP, with a hand-made client passed
 * straight to contractProvider.
 */
import { describe, expect, test } from 'vitest';
import { aBlock, aLastBlock, fakeHttp } from '@/testing/fakeHttp';
import { Address } from '../address';
import { toBase64 } from '../bytes';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import { commentBody } from '../comment';
import { loadMessage } from '../tlb/message';
import { serializeStack } from '../tlb/stack';
import { contractProvider } from './provider';
import type { ContractProvider, SenderArguments } from './provider.types';
import { TonClient4 } from './TonClient4';

const address = new Address(0, new Uint8Array(32).fill(1));
const friendly = address.toString();
const init = { code: beginCell().storeUint(1, 8).endCell(), data: beginCell().storeUint(2, 8).endCell() };
const balance = { coins: '0', currencies: {} };

const ran = (exitCode: number, resultRaw: string | null = null) => ({
  exitCode,
  resultRaw,
  block: aLastBlock.last,
  shardBlock: aBlock,
});

describe('get', () => {
  const path = `GET /block/100/${friendly}/run/f`;
  const read = (answer: unknown) => {
    const { options } = fakeHttp({ 'GET /block/latest': aLastBlock, [path]: answer });
    return new TonClient4(options).provider(address).get('f', []);
  };

  test('takes exit codes 0 and 1 for success', async () => {
    const seven = serializeStack([{ type: 'int', value: 7n }]).toBase64();
    expect((await read(ran(1, seven))).stack.readNumber()).toBe(7);
    expect((await read(ran(0))).stack.remaining).toBe(0);
    await expect(read(ran(11))).rejects.toThrow('Exit code: 11');
  });

  test('refuses a method number before it asks', async () => {
    // The routes are empty because get checks the name's type before it looks up the latest block;
    // the cast below gets the number past the type checker.
    const { options, requests } = fakeHttp({});
    const provider = new TonClient4(options).provider(address);
    await expect(provider.get(5 as never, [])).rejects.toThrow('Method name must be a string for TonClient4 provider');
    expect(requests).toHaveLength(0);
  });
});

test('getState decodes each kind of account', async () => {
  const read = async (account: object) => {
    const { options, paths } = fakeHttp({
      [`GET /block/7/${friendly}`]: { account: { last: null, storageStat: null, balance, ...account }, block: aBlock },
    });
    const state = await new TonClient4(options).providerAt(7, address).getState();
    // Pinned to block 7, the provider reads the account straight away; asking for the latest block
    // would make a second request.
    expect(paths()).toHaveLength(1);
    return state;
  };
  const hash = new Uint8Array(32).fill(9);
  expect(await read({ state: { type: 'frozen', stateHash: toBase64(hash) } })).toEqual({
    balance: 0n,
    extracurrency: {},
    last: null,
    state: { type: 'frozen', stateHash: hash },
  });
  // 2^64 and 2^64 - 1 are past what a Number holds exactly, so they show that the decimal texts go
  // straight to BigInt. A null code stays null beside data that is present.
  expect(
    await read({
      state: { type: 'active', code: null, data: Cell.EMPTY.toBase64() },
      balance: { coins: '18446744073709551616', currencies: { 100: '3' } },
      last: { lt: '18446744073709551615', hash: toBase64(hash) },
    }),
  ).toEqual({
    balance: 2n ** 64n,
    extracurrency: { 100: 3n },
    last: { lt: 2n ** 64n - 1n, hash },
    state: { type: 'active', code: null, data: Cell.EMPTY.toBoc() },
  });
});

describe('messages', () => {
  const states = {
    uninit: { type: 'uninit' },
    frozen: { type: 'frozen', stateHash: 'AA' },
    active: { type: 'active', codeHash: 'AA', dataHash: 'AA' },
  };
  const clientWith = (state: keyof typeof states) => {
    const account = { state: states[state], balance, last: null, storageStat: null };
    const http = fakeHttp({
      'GET /block/latest': aLastBlock,
      [`GET /block/100/${friendly}/lite`]: { account },
      'POST /send': { status: 1 },
    });
    return { ...http, client: new TonClient4(http.options) };
  };
  // Posts a message and reads it back from the last request, since external sends only after
  // missingInit has done its reads.
  const post = async (state: keyof typeof states, provide: (client: TonClient4) => ContractProvider) => {
    const { client, requests, paths } = clientWith(state);
    await provide(client).external(commentBody('hi'));
    const { boc } = JSON.parse(requests.at(-1)!.init.body as string);
    return { message: loadMessage(Cell.fromBase64(boc).beginParse()), paths: paths() };
  };

  test('an external message brings the initial state until the account is active now', async () => {
    // A frozen account counts as not deployed, so it needs the initial state too.
    for (const state of ['uninit', 'frozen'] as const) {
      const { message } = await post(state, (client) => client.provider(address, init));
      expect(message.init?.code?.equals(init.code)).toBe(true);
    }
    // Pinned to an old block, yet the account's newest state counts.
    const { message } = await post('active', (client) => client.providerAt(7, address, init));
    expect(message.init ?? null).toBeNull();
    expect(message.body.equals(commentBody('hi'))).toBe(true);
    expect(message.info).toMatchObject({ type: 'external-in', dest: address, importFee: 0n });
  });

  test('without an initial state the account is not read', async () => {
    const { paths } = await post('uninit', (client) => client.provider(address));
    // missingInit fetches the latest block in any case, but without an init its && stops before
    // the account's lite path is read.
    expect(paths).toEqual(['GET /block/latest', 'POST /send']);
  });

  test('an internal message goes through the sender, with defaults filled in', async () => {
    const provider = clientWith('uninit').client.provider(address, init);
    const sent: SenderArguments[] = [];
    const via = { send: async (args: SenderArguments) => void sent.push(args) };
    await provider.internal(via, { value: '1.5', bounce: null, body: 'hi', sendMode: 3 });
    await provider.internal(via, { value: 1n, bounce: false });
    // '1.5' goes through toNano, and the null bounce becomes true. The second call shows that
    // false survives, which it would not if the default were applied with ||.
    expect(sent[0]).toMatchObject({ to: address, value: 1_500_000_000n, bounce: true, sendMode: 3, init });
    expect((sent[0]!.body as Cell).equals(commentBody('hi'))).toBe(true);
    expect(sent[1]).toMatchObject({ value: 1n, bounce: false });
    expect(sent[1]!.body ?? null).toBeNull();
  });
});

describe('open', () => {
  // The private field exists only on the real instance: read through the proxy it would throw a
  // TypeError. So the count comes out only if openContract calls the method with the target as
  // `this`.
  class Counter {
    #step = 2;
    readonly init = null;
    constructor(readonly address: Address) {}
    async getCount(provider: ContractProvider, factor: number) {
      return (await provider.get('count', [])).stack.readNumber() * factor * this.#step;
    }
    async getNeighbour(provider: ContractProvider) {
      return provider.open(new Counter(this.address)).getCount(1);
    }
    describe() {
      return this.address.toString();
    }
  }

  test('puts the provider in front, and keeps the block for contracts opened from there', async () => {
    const { options, paths } = fakeHttp({
      [`GET /block/7/${friendly}/run/count`]: ran(0, serializeStack([{ type: 'int', value: 3n }]).toBase64()),
    });
    const counter = new TonClient4(options).openAt(7, new Counter(address));
    // 3 from the chain, times factor 10, times the step 2; the neighbour has factor 1 and gives 6.
    expect(await counter.getCount(10)).toBe(60);
    expect(await counter.getNeighbour()).toBe(6);
    expect(counter.describe()).toBe(friendly);
    expect(paths()).toHaveLength(2);
  });

  test('refuses what is no contract', () => {
    const client = new TonClient4({ endpoint: '' });
    expect(() => client.open({ address: friendly as never })).toThrow('address');
    expect(() => client.open({ address, init: { code: init.code } as never })).toThrow('init');
  });
});

describe('getTransactions', () => {
  type Tx = Awaited<ReturnType<ContractProvider['getTransactions']>>[number];
  // lt and hash are all that readHistory looks at, and the hash follows from lt so that cursors
  // match.
  const tx = (lt: number) => ({ lt: BigInt(lt), hash: new Uint8Array(32).fill(lt) }) as Tx;

  /** An account with transactions 9 to 1, in pages of up to 4 that begin with the one asked for. */
  const history = async (limit?: number, from = 9) => {
    let pages = 0;
    const client = {
      getAccountTransactions: async (_: Address, lt: bigint) => {
        pages++;
        const first = Number(lt);
        // From 9 this gives 9 to 6, from 6 it gives 6 to 3, and from 3 only 3 to 1.
        return Array.from({ length: Math.min(4, first) }, (_, i) => ({ block: aBlock, tx: tx(first - i) }));
      },
    } as unknown as TonClient4;
    const provider = contractProvider(client, null, address, null);
    const found = await provider.getTransactions(address, BigInt(from), tx(from).hash, limit);
    return { lts: found.map(({ lt }) => Number(lt)), pages };
  };

  // With limit 6 the second page repeats 6, which is dropped, and 5, 4, 3 make seven, cut to six.
  // With limit 50 the fourth page holds only transaction 1, already known; dropping it leaves the
  // page empty and ends the walk.
  test.each([
    { limit: 0, lts: [], pages: 0 },
    { limit: undefined, lts: [9, 8, 7, 6], pages: 1 },
    { limit: 3, lts: [9, 8, 7], pages: 1 },
    { limit: 6, lts: [9, 8, 7, 6, 5, 4], pages: 2 },
    { limit: 50, lts: [9, 8, 7, 6, 5, 4, 3, 2, 1], pages: 4 },
  ])('limit $limit reads $pages pages', async ({ limit, lts, pages }) => {
    expect(await history(limit)).toEqual({ lts, pages });
  });

  // On the first page the cursor itself is a result, so it must be neither dropped nor taken for
  // the end; both checks in readHistory therefore wait until something has been collected.
  test("finds an account's only transaction", async () => {
    expect((await history(undefined, 1)).lts).toEqual([1]);
    expect((await history(5, 1)).lts).toEqual([1]);
  });
});
