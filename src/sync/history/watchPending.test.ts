/*
 * Runs `watchPending` under fake timers against the real query cache and root store, to pin down
 * when a pending record leaves, when the chain is looked at and how often histories are read. A
 * watcher starts before each test; the test then registers records, lets `show` put a history in
 * use, pushes entries into it and moves the clock with `pass`. What comes of it is read from the
 * pending states, from `lookNow` and from `listed`. The clock starts at 1000 s, which is also the
 * time that the Solana records carry.
 */
import { environmentManager, InfiniteQueryObserver, type QueryKey } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import {
  friend,
  jettonMaster,
  madeUpGasless,
  madeUpJettonTransfer,
  madeUpRecord,
  madeUpSolanaTransaction,
  madeUpTokenBody,
  madeUpTransaction,
  owner,
} from '@/testing/madeUpHistory';
import type { Address } from '@/ton/address';
import { pagedQuery } from '../cache/pagedQuery';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { clients } from '../chain/clients';
import type { PendingTransaction } from '../transfers/pendingRecords';
import { pendingSolanaTransactionsState, pendingTransactionsState } from '../transfers/pendingTransfers';
import { sentTokensAtom } from './sentTokens';
import type { StoredTransaction } from './transactionRecords';
import { watchPending } from './watchPending';

const mainnet = { isTestnet: false };
const lookNow = vi.fn();
/**
 * The async form lets promises settle between timers, so a read that one timer starts can finish
 * and set the next timer within the same call.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
let status: object | null;
let stop: () => void;
let listed: string[];
const setListed = (id: string) => void listed.push(id);
/**
 * Kept apart from `beforeEach` so that a test can restart the watcher. Only the first set of
 * callbacks can have the chain looked at.
 */
const watch = () => {
  stop = watchPending({ lookNow, setListed }, { setListed });
};

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  // TanStack Query sets no refetch interval where it believes it runs on a server.
  environmentManager.setIsServer(() => false);
  status = { found: false };
  vi.stubGlobal('fetch', async () => ({ ok: !!status, text: async () => JSON.stringify(status) }));
  lookNow.mockClear();
  listed = [];
  // The watcher must start after this, or it would follow the store of an earlier test.
  renewRootStore();
  watch();
});
afterEach(() => {
  stop();
  queryClient.clear();
  // The tokens waited for outlast a renewed store, as the restart test needs, so they are dropped
  // by hand before the renewal.
  rootStore().set(sentTokensAtom, null);
  renewRootStore();
  environmentManager.setIsServer(() => true);
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** A history that a screen uses. */
function show(queryKey: QueryKey = queries.transactionsV3(`${owner}`, 'SOL')) {
  const history = { entries: [] as object[], reads: 0, isDown: false };
  const readPage = async () => {
    history.reads++;
    if (history.isDown) throw new Error('down');
    // A copy, or an entry pushed later would turn up in the cached page without any read.
    return { entries: [...history.entries], hasMore: false };
  };
  const options = pagedQuery({ queryKey, readPage, cursorAfter: () => null, idOf: JSON.stringify, pageSize: 32 });
  new InfiniteQueryObserver(queryClient, options).subscribe(() => {});
  return history;
}

const entryOf = (data: StoredTransaction) => ({ type: 'ton', lt: data.lt, hash: data.hash, data });
const register = (changes: Partial<PendingTransaction> = {}, wallet = owner) =>
  pendingTransactionsState.register(wallet, mainnet, madeUpRecord(changes));
const statuses = (wallet: Address = owner) => pendingTransactionsState.get(wallet, mainnet).map((one) => one.status);

/**
 * Number 5 and lt 20 are what the tests go by: 4 is an earlier transfer, and a record with `lt:
 * 20n` is matched by this entry.
 */
const own = (more = {}) => madeUpTransaction({ sent: [{}], lt: 20, time: 1001, seqno: 5, ...more });

// The last column counts looks at the chain. Number and time decide: a transfer with number 5 asks
// for one look even if it sent nothing, number 4 for none, and one without gas only if it isn't
// older than the record, so at 1001 but not at 999.
test.each<[string, StoredTransaction, Partial<PendingTransaction>, number]>([
  ['an incoming payment', madeUpTransaction({ received: {}, time: 1001 }), {}, 0],
  ['an earlier transfer', own({ seqno: 4 }), {}, 0],
  ['another device uses the number', own({ sent: [{ party: owner }] }), {}, 1],
  ['the wallet took the fee and sent nothing', own({ sent: [] }), {}, 1],
  ['a transfer without gas', madeUpGasless({ time: 1001 }), {}, 1],
  ['an older one', madeUpGasless({ time: 999 }), {}, 0],
  ['a first transfer', own({ seqno: 0 }), { seqno: 0 }, 1],
  ['a number far ahead, long ago', own({ seqno: 1006, time: 5 }), {}, 0],
  ['a clock two minutes ahead', own(), { time: 1120 }, 1],
  ['a clock two minutes behind, and a payment in between', madeUpTransaction({ received: {} }), { time: 880 }, 0],
])('%s ends no record, and has the chain looked at or not', async (_, entry, record, looks) => {
  const history = show();
  register(record);
  await pass(1);
  history.entries.push(entryOf(entry));
  await pass(600);
  expect(statuses()).toEqual(['pending']);
  // One look means one in ten minutes, not one for each of the reads that keep finding the entry.
  expect(lookNow.mock.calls).toEqual(Array(looks).fill([owner, mainnet]));
});

test('the status service has the chain looked at once it has processed the message', async () => {
  status = { found: true, inProgress: true };
  register();
  await pass(13);
  expect(lookNow).not.toHaveBeenCalled();
  status = { found: true };
  await pass(60);
  expect([lookNow.mock.calls.length, statuses()]).toEqual([1, ['pending']]);
});

// Seconds count from registration at 1 s. Reads come every 5 s, so the entry is found after 5 and
// the sent record leaves 2 later, at 7. A timed-out one takes its full 15 although the entry is
// there.
test.each<[string, Partial<PendingTransaction>, number]>([
  ['a sent record leaves 2 s after the history has its entry', { status: 'sent', lt: 20n }, 7],
  ['whatever the clock says', { status: 'sent', lt: 20n, time: 1120 }, 7],
  ['a timed-out one stays 15 s', { status: 'timed-out' }, 15],
])('%s', async (_, outcome, seconds) => {
  const history = show();
  await pass(1);
  history.entries.push(entryOf(own()));
  register(outcome);
  await pass(seconds - 0.1);
  expect(statuses()).toEqual([outcome.status]);
  await pass(0.2);
  expect(statuses()).toEqual([]);
});

test('without an entry the history alone shows what has landed, or may have, from 15 s on and for a day at most', async () => {
  const history = show();
  const lost = { id: 'lost', time: 1000, status: 'timed-out', isUnclear: true } as const;
  pendingSolanaTransactionsState.register('SOL', mainnet, { ...lost, type: 'instructions', instructions: [] });
  register({ status: 'sent', lt: 20n });
  register({ status: 'sent', lt: 30n, seqno: 6 });
  const [ton, solana] = [pendingTransactionsState, pendingSolanaTransactionsState];
  const all = () => [...ton.get(owner, mainnet), ...solana.get('SOL', mainnet)].map(({ id }) => id);
  const atHome = () =>
    [ton.listAtom(owner, mainnet), solana.listAtom('SOL', mainnet)].flatMap((list) => rootStore().get<object[]>(list));
  await pass(14.9);
  expect(atHome()).toHaveLength(3);
  await pass(0.2);
  expect([atHome(), all()]).toEqual([[], ['pending-5', 'pending-6', 'lost']]);

  history.isDown = true;
  await pass(3600);
  const { reads } = history;
  Object.assign(history, { isDown: false, entries: [entryOf(own())] });
  await pass(300);
  // A read every 5 s would make 60 here; 11 allows about one every 30 s.
  expect(history.reads - reads).toBeLessThanOrEqual(11);
  expect([all(), listed]).toEqual([['pending-6', 'lost'], ['pending-5']]);
  // Up to here 15.1 + 3600 + 300 s have passed, so this ends 0.9 s before a full day. The next 2 s
  // cross it, and the records that leave by age are reported as listed, too.
  await pass(86_400 - 3600 - 300 - 16);
  expect(all()).toHaveLength(2);
  await pass(2);
  expect([all(), listed.length]).toEqual([[], 3]);
});

test('one that came to nothing stays until 15 s after the user has read that', async () => {
  const record = { id: 'sig', time: 1000, status: 'timed-out', isUnread: true } as const;
  pendingSolanaTransactionsState.register('SOL', mainnet, { ...record, type: 'instructions', instructions: [] });
  register({ status: 'timed-out', isUnread: true });
  const all = () => [...statuses(), ...pendingSolanaTransactionsState.get('SOL', mainnet).map(({ status }) => status)];
  await pass(60);
  pendingTransactionsState.change(owner, mainnet, () => true, { isUnread: false });
  pendingSolanaTransactionsState.change('SOL', mainnet, () => true, { isUnread: false });
  // The 60 s spent unread don't count: the 15 s start when `isUnread` turns false.
  await pass(14.9);
  expect(all()).toEqual(['timed-out', 'timed-out']);
  await pass(0.2);
  expect(all()).toEqual([]);
});

test("a record of tokens also waits for the token's list, while it is news", async () => {
  const [history, tokens] = [show(), show(queries.jettons.address(`${owner}`).transactions(`${jettonMaster}`))];
  history.entries.push(entryOf(own({ lt: 30 })), entryOf(own()));
  register({ status: 'sent', lt: 20n, body: madeUpTokenBody });
  // What is burnt never gets an entry there.
  register({ status: 'sent', lt: 30n, seqno: 6, body: { ...madeUpTokenBody, amount: 7n } });
  // By now the wallet's own history has been read with both entries, yet neither record leaves, as
  // the token's list has none.
  await pass(9);
  expect(statuses()).toEqual(['sent', 'sent']);
  tokens.entries.push({ data: madeUpJettonTransfer({ transaction_lt: '21' }) });
  // The token's list is read at 10 s and the record leaves 2 s later, just inside the 12.1 s
  // reached here. The other stops waiting once it is 15 s old and is gone by 17.1 s.
  await pass(3.1);
  expect(statuses()).toEqual(['sent']);
  await pass(5);
  expect(statuses()).toEqual([]);
});

test('whether tokens came back is looked up half a minute after they were sent, also after a restart', async () => {
  const { mainnet: client } = clients.ton;
  const { lt, outMessages, ...nothing } = { lt: 20n, outMessages: [], prevTransactionLt: 0n };
  const page = [{ tx: { ...nothing, lt, outMessages } }] as never;
  const last = { lt: '20', hash: '' };
  vi.spyOn(client, 'getNewestBlock').mockResolvedValue({ seqno: 7, now: 1000 });
  vi.spyOn(client, 'getAccountTransactions').mockResolvedValue(page);
  const read = vi.spyOn(client, 'getAccountLite').mockResolvedValue({ account: { last: null } } as never);
  const waiting = () => rootStore().get(sentTokensAtom);
  const isWaiting = { [`${owner}`]: [{ lt: '20' }] };
  register({ status: 'sent', lt, body: madeUpTokenBody });
  register({ status: 'sent', lt: 21n, seqno: 6 });
  await pass(16);
  expect([waiting(), read.mock.calls.length]).toEqual([isWaiting, 0]);

  stop();
  renewRootStore();
  watch();
  // 45 s have passed since the sending, but still no read: the wait starts anew with the watcher.
  await pass(29);
  expect(read).not.toHaveBeenCalled();
  // A server that doesn't know the wallet settles nothing, and is asked less and less.
  await pass(86_400);
  expect(waiting()).toEqual(isWaiting);
  // Asking every 30 s would make 2880 reads in a day, so fewer than 40 shows that the pauses grow.
  expect(read.mock.calls.length).toBeLessThan(40);

  read.mockResolvedValue({ account: { last } } as never);
  await pass(3600);
  expect(waiting()).toEqual({});
  const count = read.mock.calls.length;
  await pass(86_400);
  expect(read).toHaveBeenCalledTimes(count);
  vi.restoreAllMocks();
});

test('a transfer that is sent again under the same number is not removed with the one that failed', async () => {
  register({ status: 'timed-out' });
  await pass(14);
  // Comes 1 s before the first record is due to leave at 15 s, and with the same number, so a
  // removal by number would take this one along.
  register({ id: 'next' });
  await pass(60);
  expect(statuses()).toEqual(['pending']);
});

test('two wallets go their own ways, and each history in use is read every 5 s while its wallet has records', async () => {
  const [first, second] = [show(), show(queries.transactionsV2(`${friend}`))];
  await pass(1);
  register();
  register({ seqno: 6 });
  register({ status: 'timed-out' }, friend);
  await pass(31);
  expect([statuses(), statuses(friend)]).toEqual([['pending', 'pending'], []]);
  // One read on showing, then one for every 5 s of the 31: 6, not 12, though the wallet has two
  // records.
  expect(first.reads).toBe(1 + 6);
  expect(second.reads).toBeLessThanOrEqual(1 + 3);
  // Only the history shown for the friend is there: watching must not create a query that no
  // screen uses.
  expect(queryClient.getQueryCache().findAll({ queryKey: ['transactions', 'v2'] })).toHaveLength(1);

  pendingTransactionsState.set(owner, mainnet, []);
  await pass(60);
  expect(first.reads).toBe(1 + 6);
});

test.each([
  ['went through', { status: 'sent' }],
  ['has failed', { status: 'timed-out', hasFailed: true, isUnread: true }],
  // Its user is told to look into the history before they pay again.
  ['no node could find', { status: 'timed-out', isUnread: true }],
] as const)('no server ends a Solana record: one that %s leaves 2 s after the history lists it', async (_, outcome) => {
  status = { err: null, confirmationStatus: 'finalized' };
  const history = show(queries.solanaAccount('SOL', 'mainnet').transactions);
  for (const id of ['lands', 'open']) {
    const record = { id, time: 1000, status: 'pending' } as const;
    pendingSolanaTransactionsState.register('SOL', mainnet, { ...record, type: 'instructions', instructions: [] });
  }
  const all = () => pendingSolanaTransactionsState.get('SOL', mainnet).map(({ id, status }) => `${id} ${status}`);
  await pass(1);
  history.entries.push(...['lands', 'open'].map((signature) => madeUpSolanaTransaction({ signature })));
  await pass(60);
  expect(all()).toEqual(['lands pending', 'open pending']);

  pendingSolanaTransactionsState.change('SOL', mainnet, ({ id }) => id === 'lands', outcome);
  // The entry has long been read, so the 2 s run from the change of status. Even the unread
  // failure leaves then, as the history lists it.
  await pass(1.9);
  expect(all()).toEqual([`lands ${outcome.status}`, 'open pending']);
  await pass(0.2);
  expect(all()).toEqual(['open pending']);
});

test('a payment of Solana tokens keeps its row until the open list of that token has its entry, too', async () => {
  const { transactions, tokenTransactions } = queries.solanaAccount('SOL', 'mainnet');
  const [own, ofToken] = [show(transactions), show(tokenTransactions('USDC'))];
  const token = { mint: 'USDC', symbol: 'USDC', decimals: 6 };
  const record = { id: 'sig', time: 1000, status: 'sent', isPast: true, type: 'tx' } as const;
  pendingSolanaTransactionsState.register('SOL', mainnet, { ...record, tx: { amount: 1n, token, target: 'friend' } });
  await pass(1);
  own.entries.push(madeUpSolanaTransaction({ signature: 'sig' }));
  await pass(60);
  expect(listed).toEqual([]);
  ofToken.entries.push(madeUpSolanaTransaction({ signature: 'sig' }));
  // Long enough for a read every 30 s and the 2 s until the record leaves.
  await pass(33);
  expect(listed).toEqual(['sig']);
});

test('an entry that cannot be read leaves its Solana record in sight', async () => {
  const history = show(queries.solanaAccount('SOL', 'mainnet').transactions);
  const record = { id: 'sig', time: 1000, status: 'sent' } as const;
  pendingSolanaTransactionsState.register('SOL', mainnet, { ...record, type: 'instructions', instructions: [] });
  await pass(1);
  history.entries.push({ signature: 'sig', tokenTransfers: [] });
  // With a readable entry the record would have left after about 7 s. The 14 s reached here are
  // still short of the 15 after which lists may hide a record for its age.
  await pass(13);
  expect(pendingSolanaTransactionsState.get('SOL', mainnet)).toMatchObject([{ status: 'sent' }]);
});
