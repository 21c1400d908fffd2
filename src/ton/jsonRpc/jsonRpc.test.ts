/*
 * Runs the HTTP layer and the client against a fake transport, and the stack codec directly. Each
 * test that needs a server hands a table of results by method name to one helper, which builds a
 * low-level API and a client over the same adapter. What was sent can be read back from the
 * recorded calls, in order, so tests check requests as well as answers.
 */
import { describe, expect, test } from 'vitest';
import { Address } from '../address';
import { toBase64, toHex } from '../bytes';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import { commentBody } from '../comment';
import { loadMessage } from '../tlb/message';
import { HttpApi } from './HttpApi';
import { parseStack, parseStackEntry, parseStackItem, serializeStack } from './stackCodec';
import { TonClient } from './TonClient';

const address = new Address(0, new Uint8Array(32).fill(1));
const endpoint = 'https://api.test';

/** Answers each method with a result, and remembers the parameters. */
function fakeRpc(results: Record<string, unknown>) {
  const calls: { method: string; params: Record<string, unknown> }[] = [];
  // The table is read when a call arrives, not when the fake is built, so a test may add a result
  // between two calls. A method missing from it gets a refusal with the error "no".
  const adapter = async (_: string, init: RequestInit) => {
    const { method, params } = JSON.parse(init.body as string);
    calls.push({ method, params });
    const isKnown = Object.hasOwn(results, method);
    return new Response(JSON.stringify(isKnown ? { ok: true, result: results[method] } : { ok: false, error: 'no' }));
  };
  return { calls, api: new HttpApi(endpoint, { adapter }), client: new TonClient({ endpoint, httpAdapter: adapter }) };
}

const blockId = {
  '@type': 'ton.blockIdExt',
  workchain: 0,
  shard: '-9223372036854775808',
  seqno: 5,
  root_hash: 'r',
  file_hash: 'f',
};

/**
 * The change is spread last, so its fields replace the defaults.
 */
const account = (change: object) => ({
  balance: '7',
  state: 'uninitialized',
  data: '',
  code: '',
  last_transaction_id: { '@type': 'internal.transactionId', lt: '0', hash: '' },
  block_id: blockId,
  sync_utime: 9,
  ...change,
});

describe('transactions', () => {
  const hash = new Uint8Array(32).fill(0xab);
  // Newest first: lt runs from 20 down to 1, and all share one hash.
  const listed = Array.from({ length: 20 }, (_, i) => ({
    data: '',
    utime: 1,
    transaction_id: { lt: String(20 - i), hash: toBase64(hash) },
    fee: '0',
    storage_fee: '0',
    other_fee: '0',
    out_msgs: [],
  }));

  test.each([
    { inclusive: undefined, asked: 11, first: '19' },
    { inclusive: true, asked: 10, first: '20' },
  ])('inclusive $inclusive asks for $asked and begins at $first', async ({ inclusive, asked, first }) => {
    // The fake ignores the limit and returns all 20, so the length of 10 below shows that the API
    // itself cuts the list. Without "inclusive" it asks for one more, 11, because the entry at lt
    // 20 is dropped: 19 down to 10 remain.
    const { api, calls } = fakeRpc({ getTransactions: listed });
    const options = { limit: 10, lt: '20', hash: toBase64(hash), inclusive, archival: true };
    const found = await api.getTransactions(address, options);
    expect(found).toHaveLength(10);
    expect(found[0]!.transaction_id.lt).toBe(first);
    // The hash goes in as base64 and out as hex. "inclusive: true" must not appear among the
    // parameters, since it only changes how the answer is handled.
    expect(calls[0]!.params).toEqual({
      address: address.toString(),
      limit: asked,
      lt: '20',
      hash: toHex(hash),
      archival: true,
    });
  });

  test('one is found by its time and hash', async () => {
    const { api } = fakeRpc({ getTransactions: listed.slice(0, 1) });
    expect(await api.getTransaction(address, '20', toBase64(hash))).toMatchObject({ utime: 1 });
    // The fake gives the same transaction with lt 20 whatever is asked, so null here proves that
    // the answer is compared with the request.
    expect(await api.getTransaction(address, '19', toBase64(hash))).toBeNull();
  });
});

test('shards are asked for once', async () => {
  const { api, calls } = fakeRpc({ shards: { shards: [blockId] } });
  // All three start in one turn of the event loop. The two for block 5 share one load, and block 6
  // gets its own.
  const [first, again, other] = await Promise.all([api.getShards(5), api.getShards(5), api.getShards(6)]);
  expect(first).toEqual([blockId]);
  // The very same object, not just an equal one.
  expect(again).toBe(first);
  expect(other).toEqual([blockId]);
  // By now the batch is over, so this one is answered from memory: the calls stay at 5 and 6.
  await api.getShards(5);
  expect(calls.map(({ params }) => params.seqno)).toEqual([5, 6]);
});

test('a failed load is tried again when asked again', async () => {
  const results: Record<string, unknown> = {};
  const { client } = fakeRpc(results);
  await expect(client.getWorkchainShards(5)).rejects.toThrow('Received error: {"ok":false,"error":"no"}');
  // Fills the table that the existing client's adapter already holds. The second request succeeds
  // only because the failed one was not remembered.
  results.shards = { shards: [blockId] };
  expect(await client.getWorkchainShards(5)).toEqual([{ workchain: 0, shard: blockId.shard, seqno: 5 }]);
});

test('a result of another layout is refused', async () => {
  const { api } = fakeRpc({ sendBoc: 'ok' });
  await expect(api.sendBoc(new Uint8Array())).rejects.toThrow(/^Malformed response: .+/);
});

test('get-methods: only exit code 0 is a success', async () => {
  // BigInt refuses a sign before "0x", so "-0x10" also tests that the codec takes the sign off
  // first and arrives at -16.
  const answer = (exit_code: number, kind = 'num') => ({ gas_used: 1, exit_code, stack: [[kind, '-0x10']] });
  const { stack } = await fakeRpc({ runGetMethod: answer(0) })
    .client.provider(address)
    .get('f', []);
  expect(stack.readNumber()).toBe(-16);
  const { client } = fakeRpc({ runGetMethod: answer(1) });
  await expect(client.runMethod(address, 'f')).rejects.toThrow('Unable to execute get method. Got exit_code: 1');
  // The stack codec doesn't know this kind and would throw its own error. Expecting the exit code
  // in the message fixes the order: the code is checked before the stack is parsed.
  const unreadable = fakeRpc({ runGetMethod: answer(11, 'continuation') }).client;
  await expect(unreadable.runMethod(address, 'f')).rejects.toThrow('Got exit_code: 11');
  // The variant for callers that judge the exit code themselves: it resolves where runMethod
  // rejects.
  expect(await client.runMethodWithError(address, 'f')).toMatchObject({ exit_code: 1 });
});

test('accounts', async () => {
  const fresh = fakeRpc({ getAddressInformation: account({}) }).client;
  expect(await fresh.getContractState(address)).toMatchObject({ balance: 7n, code: null, lastTransaction: null });
  // The provider renames the state, and passes a missing last transaction on as null instead of
  // converting its fields.
  expect(await fresh.provider(address).getState()).toEqual({
    balance: 7n,
    extracurrency: null,
    last: null,
    state: { type: 'uninit' },
  });
});

test('an external message deploys its contract if need be', async () => {
  const init = { code: Cell.EMPTY, data: commentBody('data') };
  const post = async (state: string) => {
    const { client, calls } = fakeRpc({ getAddressInformation: account({ state }), sendBoc: { '@type': 'ok' } });
    await client.provider(address, init).external(commentBody('hi'));
    // The state of the account is asked for before sending, so the message is in the last call,
    // not the first.
    return loadMessage(Cell.fromBase64(calls.at(-1)!.params.boc as string).beginParse());
  };
  // Both runs give the provider the same initial state. Only the account's answer decides whether
  // the message carries it.
  expect((await post('uninitialized')).init).not.toBeNull();
  expect((await post('active')).init).toBeNull();
});

describe('stacks', () => {
  const cell = beginCell().storeUint(5, 8).endCell();
  const bytes = cell.toBase64();

  test('arguments', () => {
    expect(
      serializeStack([
        { type: 'int', value: -5n },
        { type: 'slice', cell },
      ]),
    ).toEqual([
      ['num', '-5'],
      ['tvm.Slice', bytes],
    ]);
    expect(() => serializeStack([{ type: 'nan' }])).toThrow('Unsupported stack item type: nan');
  });

  test('answers', () => {
    // The empty list comes back as null, which is what the last pop below expects.
    const reader = parseStack([['num', '0xff'], ['null'], ['cell', { bytes }], ['list', { elements: [] }]]);
    expect(reader.readNumber()).toBe(255);
    expect(reader.readCellOpt()).toBeNull();
    expect(reader.readCell().equals(cell)).toBe(true);
    expect(reader.pop()).toEqual({ type: 'null' });
    expect(() => parseStackItem(['other', 1])).toThrow('Unsupported stack item type: other');
  });

  test('entries of tuples are plain values', () => {
    const number = { '@type': 'tvm.stackEntryNumber', number: { '@type': 'tvm.numberDecimal', number: '-7' } };
    const nested = { '@type': 'tvm.stackEntryTuple', tuple: { '@type': 'tvm.tuple', elements: [number] } };
    // Items are bare bigints and arrays, without the type tags that top-level stack items have.
    expect(parseStackItem(['tuple', { elements: [number, nested] }])).toEqual({ type: 'tuple', items: [-7n, [-7n]] });
    const held = { '@type': 'tvm.stackEntryCell', cell: { '@type': 'tvm.cell', bytes } };
    expect((parseStackEntry(held) as Cell).equals(cell)).toBe(true);
    expect(() => parseStackEntry({ '@type': 'tvm.other' })).toThrow('Unsupported item type: tvm.other');

    const pair = (rest: unknown) => ({ '@type': 'tvm.tuple', elements: [number, rest] });
    let list: unknown = number;
    // Pairs within pairs, 50,000 deep: a reader that called itself for each level could exhaust
    // the call stack.
    for (let i = 0; i < 50_000; i++) list = pair(list);
    // Compares the top levels only; the empty object stands for whatever lies deeper.
    expect(parseStackEntry(list)).toMatchObject([-7n, [-7n, {}]]);
  });
});
