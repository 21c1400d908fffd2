/*
 * Checks what blocks, gaps between them and silence do to the query cache, to the stored last
 * block and to reads that wait for a block. `see` plays the stream by handing blocks to `onBlock`,
 * `getBlock` is mocked for the blocks that were missed, and `outdated` tells which accounts were
 * marked in the cache. The state lives in modules and is shared by all tests, so it is reset
 * around each one, with 99 as the last block seen.
 */
import { QueryObserver } from '@tanstack/react-query';
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storage } from '@/core/stores/storage';
import { about, queries } from '../cache/queries';
import { fetchOnce, queryClient } from '../cache/queryClient';
import { clients } from '../chain/clients';
import { chainNow } from './chainClock';
import { forgetBlocks, onBlock, onSilence } from './followBlocks';
import { lastBlock } from './lastBlock';
import { onAccountTouched } from './touchAccounts';

/**
 * One account in its two written forms, for mainnet and for testnet. Keys are compared as strings,
 * so the cache treats them as two.
 */
const OWN = 'EQCD39VS5jcptHL8vMjEXrzGaRcCVYto7HUn4bpAOg8xqB2N';
const OWN_ON_TESTNET = 'kQCD39VS5jcptHL8vMjEXrzGaRcCVYto7HUn4bpAOg8xqKYH';
const mainnet = { isTestnet: false };

/**
 * Full hints depend on the addresses listed in the answer, not on the owner in the key. That is
 * why the table below has `WALLET` change them and `A` not.
 */
const hints = { hints: [], addressesIndex: { WALLET: 0, MASTER: 0 } };

// Each row holds a query key, the touched account and whether the query has to be read again.
// `constructor` is there because a plain object inherits that name: a lookup that did not ask for
// own properties would find it.
test.each([
  [queries.account('A').lite, 'A', true],
  [queries.account('A').lite, 'B', false],
  [queries.transactionsV2('A', false, { type: 'ton' }), 'A', true],
  [queries.transactionsV2('A', true), 'A', true],
  [queries.transactionsV3('A', 'S'), 'A', true],
  [queries.transactionsV3('A', 'S'), 'S', false],
  [queries.transactionStatus('A', 'mainnet'), 'A', false],
  [queries.stakingMember('POOL', 'A'), 'A', true],
  [queries.stakingLiquidMember('POOL', 'A'), 'A', true],
  [queries.stakingLiquidMember('POOL', 'A'), 'POOL', false],
  [queries.stakingLiquidUsdeMember('MINTER', 'A'), 'A', true],
  [queries.stakingLiquidUsdeMember('MINTER', 'A'), 'MINTER', true],
  [queries.jettons.address('A').transactions('MASTER'), 'A', true],
  [queries.jettons.address('A').transactions('MASTER'), 'MASTER', false],
  [queries.jettons.address('A').wallet('MASTER'), 'A', false],
  [queries.hintsFull('A'), 'WALLET', true],
  [queries.hintsFull('A'), 'A', false],
  [queries.hintsFull('A'), 'constructor', false],
  [queries.hintsExtra('A'), 'A', true],
  [queries.hintsExtra('A'), 'WALLET', false],
  [queries.cloud('A', 'wallet'), 'A', false],
])('%j when %s is touched: %s', (key, touched, expected) => {
  expect(about(key).isChangedBy(new Set([touched]), hints)).toBe(expected);
});

test('a position is read again with its member, and with its pool only while something waits there', () => {
  const nothing = { pool: 'POOL', pendingDeposit: 0n, pendingWithdraw: 0n, withdraw: 0n };
  // Gives which of the three accounts would have the position read again. On the way it checks
  // that the list of all positions, whose answer is an array, decides the same as the single one.
  const changes = (answer: object) =>
    ['A', 'POOL', 'OTHER'].filter((account) => {
      const touched = new Set([account]);
      const isChanged = about(queries.stakingMember('POOL', 'A')).isChangedBy(touched, answer);
      expect(about(queries.stakingAccountInfo('A')).isChangedBy(touched, [answer])).toBe(isChanged);
      return isChanged;
    });
  expect(changes(nothing)).toEqual(['A']);
  // One nanoton in any one of the three fields is enough to make the pool count.
  for (const waiting of ['pendingDeposit', 'pendingWithdraw', 'withdraw']) {
    expect(changes({ ...nothing, [waiting]: 1n })).toEqual(['A', 'POOL']);
  }
});

const getBlock = vi.spyOn(clients.ton.mainnet, 'getBlock');

/** The chain's blocks, by the account that each changed. */
const blocks = (accounts: Record<number, string>) => async (seqno: number) => {
  // A block without an entry still has a shard, but no transactions, so it touches nobody.
  const account = accounts[seqno];
  const ref = { workchain: 0, seqno, shard: '', rootHash: '', fileHash: '' };
  return { shards: [{ ...ref, transactions: account ? [{ account, hash: '', lt: '' }] : [] }] };
};

const addresses = ['A', 'B', 'C', OWN, OWN_ON_TESTNET];
/** The addresses whose accounts are out of date. */
const outdated = () =>
  addresses.filter((address) => queryClient.getQueryState(queries.account(address).lite)?.isInvalidated);

/** When the next block is made. */
let chainSeconds = 0;
const see = (seqno: number, changed: string[] = [], isTestnet = false, signal?: AbortSignal) =>
  onBlock(
    {
      seqno,
      lastUtime: chainSeconds,
      changed: Object.fromEntries(changed.map((account) => [account, { hash: '', lt: '' }])),
    },
    { isTestnet },
    signal,
  );

beforeEach(() => {
  vi.useFakeTimers();
  chainSeconds = Math.floor(Date.now() / 1000);
  getBlock.mockReset();
  // Forgetting also removes the stored number, so 99 has to be written after it. With 99 stored,
  // block 100 is simply the next one and nothing counts as missed.
  forgetBlocks();
  storage.set('lastBlock', 99);
  // Writing data also clears the mark of being out of date. Tests repeat this loop to start again
  // from fresh accounts.
  for (const address of addresses) queryClient.setQueryData(queries.account(address).lite, {} as never);
});
afterEach(() => {
  queryClient.clear();
  forgetBlocks();
  vi.useRealTimers();
});
afterAll(() => getBlock.mockRestore());

test('the next block touches its accounts, and few missed ones are asked for theirs', async () => {
  see(100);
  see(101, ['A']);
  expect(outdated()).toEqual(['A']);
  expect(getBlock).not.toHaveBeenCalled();

  getBlock.mockImplementation(blocks({ 102: 'B', 105: 'C' }));
  // Between 101 and 106 lie four blocks, one fewer than would have everything touched unseen, so
  // each is asked for.
  see(106);
  await vi.advanceTimersByTimeAsync(0);
  expect(getBlock.mock.calls).toEqual([[102], [103], [104], [105]]);
  expect(outdated()).toEqual(['A', 'B', 'C']);
});

test('five missed blocks, a lower one, and one that can not be had touch everything', async () => {
  see(100);
  // Blocks 101 to 105 are missing: five, so none of them is asked for.
  see(106);
  expect(outdated()).toEqual(addresses);
  expect(getBlock).not.toHaveBeenCalled();

  for (const address of addresses) queryClient.setQueryData(queries.account(address).lite, {} as never);
  see(50);
  expect(outdated()).toEqual(addresses);

  for (const address of addresses) queryClient.setQueryData(queries.account(address).lite, {} as never);
  getBlock.mockRejectedValue(new Error('offline'));
  // Only 51 is missing. As long as it may still be had, nothing is marked; the tenth failure gives
  // up and touches everything. Between ten tries lie nine waits of at most 5 s, hence the 9 × 5000
  // ms.
  see(52);
  await vi.advanceTimersByTimeAsync(0);
  expect(outdated()).toEqual([]);
  await vi.advanceTimersByTimeAsync(9 * 5000);
  expect(getBlock).toHaveBeenCalledTimes(10);
  expect(outdated()).toEqual(addresses);
});

test('what the service knows of an account is read once more when its index has the block, and what the chain says is not', async () => {
  see(100);
  const keys = [queries.hintsExtra('A'), queries.stakingLiquidMember('POOL', 'A'), queries.stakingMember('POOL', 'A')];
  const reads = keys.map(() => 0);
  const stops = keys.map((queryKey, index) =>
    new QueryObserver(queryClient, { queryKey, queryFn: async () => ++reads[index]! }).subscribe(() => {}),
  );
  await vi.advanceTimersByTimeAsync(0);
  see(101, ['A']);
  await vi.advanceTimersByTimeAsync(3000);
  // The second touch comes before the late read that the first one calls for. Both are served by
  // one late read, so the counts end at 4 and not at 5.
  see(102, ['A']);
  await vi.advanceTimersByTimeAsync(4000);
  // One read came from subscribing and one from each of the two blocks.
  expect(reads).toEqual([3, 3, 3]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(reads).toEqual([4, 4, 3]);
  for (const stop of stops) stop();
});

test('a server that is a few blocks behind the last one takes nothing back', async () => {
  // From 99 to 110 ten blocks are missing, which touches everything, so the accounts are made
  // fresh again before the lower blocks arrive.
  see(110);
  for (const address of addresses) queryClient.setQueryData(queries.account(address).lite, {} as never);
  for (const seqno of [106, 107, 108, 109]) see(seqno, ['A']);
  expect([outdated(), await lastBlock(mainnet), storage.getNumber('lastBlock')]).toEqual([[], 110, 110]);
  see(111, ['B']);
  expect([outdated(), await lastBlock(mainnet)]).toEqual([['B'], 111]);
});

// With 99 stored, block 105 leaves 100 to 104 missing, which are five. The first row removes the
// stored number, so nothing tells how much was missed.
test.each([
  ['the first block without a stored one', () => storage.delete('lastBlock'), 100],
  ['five missed blocks', () => {}, 105],
  ['a wild number', () => {}, 1e15],
])('%s: all that any block can touch is touched', (_, prepare, seqno) => {
  const keys = [
    queries.hintsExtra('A'),
    queries.stakingMember('POOL', 'A'),
    queries.jettons.address('A').transactions('MASTER'),
  ];
  for (const key of keys) queryClient.setQueryData(key, []);
  prepare();
  see(seqno);
  expect(outdated()).toEqual(addresses);
  for (const key of keys) expect(queryClient.getQueryState(key)?.isInvalidated, `${key}`).toBe(true);
});

test('a first read that waited for the first block is not made again for it', async () => {
  storage.delete('lastBlock');
  // The read hangs inside `lastBlock` until the first block comes. That block touches everything,
  // but this read already gets its number, and a second one would bring nothing new.
  const queryFn = vi.fn(() => lastBlock(mainnet));
  const stop = new QueryObserver(queryClient, { queryKey: queries.account('NEW').lite, queryFn }).subscribe(() => {});
  see(100);
  await vi.advanceTimersByTimeAsync(0);
  expect(queryFn).toHaveBeenCalledOnce();
  expect(outdated()).toEqual(addresses);
  stop();
});

test('fetchOnce trusts account data only while blocks come in and none is missing', async () => {
  let reads = 0;
  const read = () => fetchOnce({ queryKey: queries.account('A').lite, queryFn: async () => ++reads });
  // No block has come yet, so the cached answer is not trusted and the second call reads again.
  expect([await read(), await read()]).toEqual([1, 2]);
  see(100);
  expect(await read()).toBe(2);

  // The first try for block 101 fails and the next finds it empty. Until then the read at 726 has
  // to go to the server; afterwards its answer, 3, may be reused.
  getBlock.mockRejectedValueOnce(new Error('offline')).mockImplementation(blocks({}));
  see(102);
  expect(await read()).toBe(3);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await read()).toBe(3);

  onSilence(mainnet);
  expect(await read()).toBe(4);
  const hanging = fetchOnce({ queryKey: queries.account('A').lite, queryFn: () => new Promise(() => {}) });
  // The rejection is awaited before the timers move, since otherwise it would occur with nobody
  // handling it.
  await Promise.all([expect(hanging).rejects.toThrow('No answer in time'), vi.advanceTimersByTimeAsync(20_000)]);
});

test('while the stream is silent, reads ask the server for its newest block', async () => {
  // The server's newest block is two hours old by its own time, as on a server that hangs.
  const answer = { last: { seqno: 120 }, now: chainSeconds - 7200 };
  const latest = vi.spyOn(clients.ton.mainnet, 'getLastBlock').mockResolvedValue(answer as never);
  const waiting = lastBlock(mainnet);
  onSilence(mainnet);
  expect(await Promise.all([waiting, lastBlock(mainnet)])).toEqual([120, 120]);
  // The read that was already waiting and the one begun after the silence share one request.
  expect(latest).toHaveBeenCalledOnce();
  // One that hangs would turn the clock back.
  expect(chainNow()).toBe(Date.now());
  see(121);
  expect(await lastBlock(mainnet)).toBe(121);
  latest.mockRestore();
});

test('a history that was being read when everything was touched does not count as fresh', async () => {
  see(100);
  const answerIn = (milliseconds: number) => async () => {
    await new Promise((resolve) => setTimeout(resolve, milliseconds));
    return 'as of block 100';
  };
  const history = queries.transactionsV2('A');
  // Nobody observes this history, so no refetch follows when it is marked. Its answer arrives
  // after 100 ms, when block 106 has long touched everything. A finished fetch clears the mark in
  // the query cache, so it has to be set once more.
  queryClient.prefetchQuery({ queryKey: history, queryFn: answerIn(100) });
  // Accounts come first, and this one keeps the histories waiting.
  const account = { queryKey: ['account', 'A', 'lite'], queryFn: answerIn(1000) };
  const stop = new QueryObserver(queryClient, account).subscribe(() => {});
  see(106);
  await vi.advanceTimersByTimeAsync(100);
  expect(queryClient.getQueryState(history)).toMatchObject({ data: 'as of block 100', isInvalidated: true });
  stop();
});

test('a stored last block stays behind what is still missing', async () => {
  see(100);
  expect(storage.getNumber('lastBlock')).toBe(100);
  const stopped = new AbortController();
  getBlock.mockRejectedValue(new Error('offline'));
  // Block 101 can't be had, and 103 follows 102 without a gap. Storing 103 now would make a
  // restart believe that 101 was dealt with, so the number stays at 100.
  see(102, [], false, stopped.signal);
  see(103, [], false, stopped.signal);
  await vi.advanceTimersByTimeAsync(0);
  expect(storage.getNumber('lastBlock')).toBe(100);
  // Ending the search counts as not knowing what changed: everything is touched, nothing is
  // missing any more, and the stored number may move on to 103.
  stopped.abort();
  await vi.advanceTimersByTimeAsync(0);
  expect(outdated()).toEqual(addresses);
  expect(storage.getNumber('lastBlock')).toBe(103);
});

test('a switch of networks starts anew: reads wait for the other network', async () => {
  see(100);
  expect(await lastBlock(mainnet)).toBe(100);
  forgetBlocks();
  expect(storage.getNumber('lastBlock')).toBeUndefined();
  expect(outdated()).toEqual(addresses);

  const read = vi.fn();
  lastBlock(mainnet).then(read);
  // A testnet block must not answer a read that waits for mainnet; block 101 of mainnet does.
  see(7, [], true);
  await vi.advanceTimersByTimeAsync(0);
  expect(read).not.toHaveBeenCalled();
  see(101);
  await vi.advanceTimersByTimeAsync(0);
  expect(read).toHaveBeenCalledWith(101);
});

test("testnet's accounts are known under the form with the test flag", () => {
  // The block names the account in its mainnet form, and the entry under that form stays fresh.
  see(100, [OWN], true);
  expect(outdated()).toEqual([OWN_ON_TESTNET]);
});

test('an account touched by hand takes all that is its own along', () => {
  const own = [
    queries.account(OWN).oldWallets,
    queries.hintsFull(OWN),
    queries.hintsExtra(OWN),
    queries.transactionsV2(OWN, true),
    queries.transactionsV3(OWN, 'S'),
    queries.stakingMember('POOL', OWN),
    queries.stakingLiquidMember('POOL', OWN),
    queries.stakingLiquidUsdeMember('MINTER', OWN),
  ];
  // Here the account is merely the pool of someone else's position, or the subject of a query that
  // its transactions don't change.
  const others = [queries.hintsFull('A'), queries.stakingMember(OWN, 'A'), queries.serviceAddress(OWN)];
  for (const key of [...own, ...others]) queryClient.setQueryData<unknown>(key, hints);
  // The raw form has to be turned into the one that keys use before anything can match. Unlike a
  // block, a touch by hand also reaches the account's full hints, although the answer does not
  // list it.
  onAccountTouched(`0:${'83dfd552e63729b472fcbcc8c45ebcc6691702558b68ec7527e1ba403a0f31a8'}`, mainnet);
  const isOutdated = (key: readonly unknown[]) => queryClient.getQueryState(key)?.isInvalidated;
  expect(own.map(isOutdated)).toEqual(own.map(() => true));
  expect(others.map(isOutdated)).toEqual(others.map(() => false));
});
