/*
 * Runs `TonClient4` against canned answers and checks both sides of it: the exact paths, headers
 * and bodies it sends, and what it makes of the answers that come back. `fakeHttp` takes answers
 * keyed by method and path, gives the client options that lead to them, and records the requests.
 * The last test brings its own adapter and fake timers instead, as it needs a body that never
 * ends.
 */
import { describe, expect, test, vi } from 'vitest';
import { aBlock, aLastBlock, fakeHttp } from '@/testing/fakeHttp';
import { Address } from '../address';
import { toBase64 } from '../bytes';
import { beginCell } from '../cell/Builder';
import { writeBoc } from '../cell/boc';
import { Cell } from '../cell/Cell';
import { serializeStack } from '../tlb/stack';
import { TonClient4 } from './TonClient4';

const address = new Address(0, new Uint8Array(32).fill(0xfb));
const friendly = address.toString();
const hash = new Uint8Array(32).fill(0xff);
/**
 * 256 one-bits fill 42 base64 digits of six bits and leave four over; padded to 111100 they are
 * digit 60, "8". The path has neither "/" nor the closing "=".
 */
const urlHash = `${'_'.repeat(42)}8`;

/**
 * A bag with a single root, on which the count of 1 in the last refused case depends.
 */
const transaction =
  'te6cckECBwEAAZsAA7Vxhn6tyFtocrghSQK9zKXdXyylwCc7wgFEI29Ldqt74JAAAAAABbjYBZFUNLAUBfFzCrFWsj7ZXsxZbGdud6cd7fB43uFE65xgAAAAAATEtAa0nOGAABRgwY4IAQIDAQGgBACCcpGs3Tot3aJSXGsdBT6rcbkiGb1/8IRmHPskypQKSX2+SPfhFAdBYTogYjIX+U/af3xoBFutSjsnnhMDqleTLBMCFQQJDuaygBhgwY4RBQYAw2gAMM/VuQttDlcEKSBXuZS7q+WUuATneEAohG3pbtVvfBMABhn6tyFtocrghSQK9zKXdXyylwCc7wgFEI29Ldqt74JQ7msoAAYII1oAAAAAAJiWgtaTnDAAAAAANDK2NjfAAJ5Ae+w9CQAAAAAAAAAAAB0AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAFvAAAAAAAAAAAAAAAABLUUtpEnlC4z33SeGHxRhIq/htUa7i3D8ghbwxhQTn44E/FVvRg==';

/**
 * The state is 'uninit' because it looks the same in the whole and the lite layout, so one fixture
 * serves both.
 */
const account = {
  state: { type: 'uninit' },
  balance: { coins: '5', currencies: {} },
  last: null,
  storageStat: null,
};
const config = { config: { cell: 'te6', address: 'a', globalBalance: { coins: '1' } } };
const ran = { exitCode: 0, resultRaw: null, block: aBlock, shardBlock: aBlock };

describe('requests', () => {
  // The first entry is both the key of the canned answer and the only request expected. Ids are
  // sorted as text, which puts 4 behind 25, and an empty list of ids or arguments adds nothing to
  // the path. The `lt` of 2^64 - 1 must come out digit by digit, which a plain number couldn't
  // hold, and the method name `a/b?` must be escaped to stay one path segment.
  const cases: [string, unknown, (client: TonClient4) => Promise<unknown>][] = [
    ['GET /block/latest', aLastBlock, (client) => client.getLastBlock()],
    ['GET /block/7', { exist: true, block: { shards: [] } }, (client) => client.getBlock(7)],
    ['GET /block/utime/17', { exist: true, block: { shards: [] } }, (client) => client.getBlockByUtime(17)],
    [`GET /block/7/${friendly}`, { account, block: aBlock }, (client) => client.getAccount(7, address)],
    [`GET /block/7/${friendly}/lite`, { account }, (client) => client.getAccountLite(7, address)],
    [
      `GET /block/7/${friendly}/changed/18446744073709551615`,
      { changed: true, block: aBlock },
      (client) => client.isAccountChanged(7, address, 2n ** 64n - 1n),
    ],
    [
      `GET /account/${friendly}/tx/parsed/5/${urlHash}?count=20`,
      { blocks: [], transactions: [] },
      (client) => client.getAccountTransactionsParsed(address, 5n, hash),
    ],
    ['GET /block/7/config', config, (client) => client.getConfig(7, [])],
    ['GET /block/7/config/18,20,21,24,25,4', config, (client) => client.getConfig(7, [4, 18, 20, 21, 24, 25])],
    [`GET /block/7/${friendly}/run/a%2Fb%3F`, ran, (client) => client.runMethod(7, address, 'a/b?', [])],
    ['POST /send', { status: 1 }, (client) => client.sendMessage(new Uint8Array([255]))],
  ];
  // The answers have to pass their layouts too, or the call would reject before the paths are
  // compared.
  test.each(cases)('%s', async (path, answer, call) => {
    const { options, paths } = fakeHttp({ [path]: answer });
    await expect(call(new TonClient4(options))).resolves.toBeDefined();
    expect(paths()).toEqual([path]);
  });

  test('a message is posted as base64, after the interceptor has seen the request', async () => {
    const { options, requests } = fakeHttp({ 'POST /send': { status: 1, more: 2 } });
    const client = new TonClient4({
      ...options,
      // The interceptor's result replaces the request, so it has to spread the old headers for
      // `Content-Type` to survive.
      requestInterceptor: (request) => ({ ...request, headers: { ...request.headers, 'User-Agent': 'Test' } }),
    });
    expect(await client.sendMessage(new Uint8Array([251, 255]))).toEqual({ status: 1 });
    // Bodies keep the standard alphabet, unlike paths: 251, 255 splits into the digits 62, 63 and
    // 60, hence "+/8=".
    expect(requests[0]!.init.body).toBe('{"boc":"+/8="}');
    expect(requests[0]!.init.headers).toMatchObject({ 'User-Agent': 'Test', 'Content-Type': 'application/json' });
  });

  test('arguments of a get-method travel as a stack without index and checksum', async () => {
    const args = [{ type: 'slice' as const, cell: beginCell().storeAddress(address).endCell() }];
    const { options, requests } = fakeHttp({});
    // No answer is prepared, so the call ends in a 404; the request is recorded all the same, and
    // only its path matters here.
    await expect(new TonClient4(options).runMethod(7, address, 'get_wallet_address', args)).rejects.toThrow('404');
    const [, encoded] = requests[0]!.path.split('get_wallet_address/');
    // The allowed characters leave out "+", "/" and "=", which would not fit into a path segment
    // unescaped.
    expect(encoded).toMatch(/^te6ccgEB[A-Za-z0-9_-]+$/);
    expect(Cell.fromBase64(encoded!).equals(serializeStack(args))).toBe(true);
  });
});

describe('answers', () => {
  test('keep only the fields of their layout', async () => {
    const answer = { account: { ...account, extra: 1 }, extra: 2 };
    const { options } = fakeHttp({ [`GET /block/7/${friendly}/lite`]: answer });
    expect(await new TonClient4(options).getAccountLite(7, address)).toEqual({ account });
  });

  test('a get-method gives its first return value first', async () => {
    const stack = serializeStack([{ type: 'int', value: 1n }, { type: 'null' }]);
    const { options } = fakeHttp({ [`GET /block/7/${friendly}/run/f`]: { ...ran, resultRaw: stack.toBase64() } });
    const { result, reader } = await new TonClient4(options).runMethod(7, address, 'f');
    expect(result).toEqual([{ type: 'int', value: 1n }, { type: 'null' }]);
    expect(reader.readBigNumber()).toBe(1n);
    // Reading through `reader` must not shorten `result`, though the reader is built from that
    // list.
    expect(result).toHaveLength(2);
  });

  test('transactions come with the block that holds each', async () => {
    const root = Cell.fromBase64(transaction);
    // The same root twice still has to count as two, since blocks and roots are paired by
    // position.
    const boc = toBase64(writeBoc([root, root]));
    const path = `GET /account/${friendly}/tx/6000000/${urlHash}`;
    const { options } = fakeHttp({ [path]: { blocks: [aBlock, { ...aBlock, seqno: 6 }], boc } });
    const page = await new TonClient4(options).getAccountTransactions(address, 6_000_000n, hash);
    expect(page.map(({ block, tx }) => [block.seqno, tx.lt])).toEqual([
      [7, 6_000_000n],
      [6, 6_000_000n],
    ]);
    expect(page[0]!.tx.hash).toEqual(root.hash());
    // With no blocks the client gives an empty page without reading `boc` at all.
    const { options: ended } = fakeHttp({ [path]: { blocks: [], boc: '' } });
    expect(await new TonClient4(ended).getAccountTransactions(address, 6_000_000n, hash)).toEqual([]);
  });

  test('a failed get-method is no failure here', async () => {
    // `resultRaw` stays null, which becomes an empty `result`; the exit code is handed on and not
    // turned into an error.
    const { options } = fakeHttp({ [`GET /block/7/${friendly}/run/f`]: { ...ran, exitCode: 11 } });
    expect(await new TonClient4(options).runMethod(7, address, 'f')).toMatchObject({ exitCode: 11, result: [] });
  });

  // `getLastBlock` adds only those complaints to its message that concern the answer as a whole. A
  // missing `now` belongs to a field and leaves the list empty, while text in place of an object
  // fills it. That is why the first two patterns below differ.
  const { now: _, ...withoutNow } = aLastBlock;
  const refused: [string, unknown, (client: TonClient4) => Promise<unknown>, RegExp][] = [
    ['GET /block/latest', withoutNow, (client) => client.getLastBlock(), /^Mailformed response: $/],
    ['GET /block/latest', '<html>', (client) => client.getLastBlock(), /^Mailformed response: .+/],
    ['GET /block/7', { exist: false }, (client) => client.getBlock(7), /^Block is out of scope$/],
    ['GET /block/7', {}, (client) => client.getBlock(7), /^Mailformed response$/],
    ['POST /send', {}, (client) => client.sendMessage(new Uint8Array()), /^Mailformed response$/],
    [
      `GET /block/7/${friendly}`,
      { account: { ...account, balance: { coins: '5' } }, block: aBlock },
      (client) => client.getAccount(7, address),
      /^Mailformed response$/,
    ],
    [
      `GET /block/7/${friendly}/lite`,
      { account: { ...account, balance: { coins: '1e9', currencies: {} } } },
      (client) => client.getAccountLite(7, address),
      /^Mailformed response$/,
    ],
    [
      `GET /account/${friendly}/tx/5/${urlHash}`,
      { blocks: [aBlock, aBlock], boc: transaction },
      (client) => client.getAccountTransactions(address, 5n, hash),
      /^Got 1 transactions for 2 blocks$/,
    ],
  ];
  test.each(refused)('%s: %j is refused', async (path, answer, call, error) => {
    const { options } = fakeHttp({ [path]: answer });
    await expect(call(new TonClient4(options))).rejects.toThrow(error);
  });
});

test('the time-out covers a body that never ends', async () => {
  vi.useFakeTimers();
  try {
    let signal: AbortSignal | null | undefined;
    // A `timeout` of 0 falls back to 5000. The adapter answers at once, but its body gives a lone
    // "{" and is never closed, so only a time-out that outlasts the headers can end the call.
    const client = new TonClient4({
      endpoint: 'https://api.test',
      timeout: 0,
      httpAdapter: async (_, init) => {
        signal = init.signal;
        return new Response(new ReadableStream({ start: (body) => body.enqueue(new Uint8Array([123])) }));
      },
    });
    // The expectation is attached before the clock moves; otherwise the rejection would come while
    // nobody handles it.
    const outcome = expect(client.getLastBlock()).rejects.toThrow('No answer within 5000 ms');
    await vi.advanceTimersByTimeAsync(4999);
    expect(signal?.aborted).toBe(false);
    await vi.advanceTimersByTimeAsync(1);
    await outcome;
    // Losing the race would not stop the request by itself, so the signal has to be aborted as
    // well.
    expect(signal?.aborted).toBe(true);
  } finally {
    // Restored even when an expectation fails, so that later tests don't run on a stopped clock.
    vi.useRealTimers();
  }
});
