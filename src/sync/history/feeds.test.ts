/*
 * Runs the history queries against one local network that lives for the whole run. A stubbed
 * `fetch` sends the app's requests there, and `intercept` can hold back, alter or replace the
 * answers about transactions. A test puts payments on the ledger, tells the app of them through
 * `announce` or an invalidation, waits for `atRest`, and compares what `open` shows with what was
 * paid. The ledger outlives each test while the cache doesn't, so tests that pay take a fresh
 * number from `wallets`.
 */
import { InfiniteQueryObserver, QueryObserver } from '@tanstack/react-query';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import { settings } from '@/core/settings';
import {
  madeUpAddress,
  madeUpSolanaAddress,
  madeUpSolanaTransaction,
  madeUpTransaction,
} from '@/testing/madeUpHistory';
import type { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { readComment } from '@/ton/comment';
import { sampleWallets } from '../../../localnet/people';
import { mints } from '../../../localnet/solana/tokens';
import { type Localnet, startLocalnet } from '../../../localnet/start';
import { dollarMaster } from '../../../localnet/ton/genesis';
import { forgetLastBlock, setLastBlock } from '../blocks/lastBlock';
import { onAccountsTouched } from '../blocks/touchAccounts';
import { invalidateSolanaAccount } from '../blocks/watchSolanaAccount';
import { entriesOf, type PagedQuery, readNextPage } from '../cache/pagedQuery';
import { queryClient } from '../cache/queryClient';
import { accountLiteQuery } from '../chain/accountLite';
import { fetchHintsFull, hintsFullQuery } from '../jettons/hints';
import { getKnownJettons } from '../jettons/known';
import { SOLANA_USDC_MINT_DEVNET, SOLANA_USDC_MINT_MAINNET } from '../jettons/solanaTokens';
import { accountHistoryQuery, type FeedEntry, type JettonEntry, jettonHistoryQuery, tonHistoryQuery } from './feeds';
import { heldJettons } from './formatContext';
import { extraCurrencyFromTransaction, formatTransactions } from './formatTransactions';
import { isReadable, solanaHistoryQuery } from './solanaFeeds';

const mainnet = { isTestnet: false };
const sample = sampleWallets.v5R1.wallet.address;
const dollars = `${dollarMaster.mainnet}`;

let localnet: Localnet;
/** Stands between the app and the answer of a history request. */
// biome-ignore lint/suspicious/noExplicitAny: the body of whichever request
let intercept: ((body: any, answer: Response) => Response | Promise<Response>) | undefined;
/**
 * Counts up across all tests, since an address that was used before would bring its old payments
 * along. Number 1 is used only where `intercept` makes up the whole answer.
 */
let wallets = 10;

beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0 });
}, 120_000);
beforeEach(() => {
  clearAllErrorLogs();
  // Taken before the stub goes in, so that the stub can call it. `afterEach` takes the stub out
  // again; otherwise each test would wrap the one before.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // Within this function `mainnet` is the URL of the local node and hides the network of that
    // name.
    const { service, mainnet } = localnet.urls;
    const answer = await fetch(
      url.replace(settings.SERVICE_URL, service).replace(settings.TON_MAINNET_URL, mainnet),
      init,
    );
    // The request has reached the local network by now, so it is counted there even if `intercept`
    // makes up another answer. The paths of the TON, Solana and jetton histories all contain this
    // part.
    return intercept && url.includes('/transactions') ? intercept(JSON.parse(init.body as string), answer) : answer;
  });
  setLastBlock(mainnet, localnet.world.ton.mainnet.newest.seqno);
});
afterEach(() => {
  // Some tests leave theirs in place, and it would go on changing the answers of the next one.
  intercept = undefined;
  queryClient.clear();
  forgetLastBlock();
  vi.unstubAllGlobals();
});
afterAll(() => localnet.close());

const until = (check: () => void) => vi.waitFor(check, { timeout: 30_000, interval: 5 });
/**
 * Holds at once when nothing is being fetched, so whatever is waited for must have begun before
 * the call. A query between two attempts still counts as fetching.
 */
const atRest = () => until(() => expect(queryClient.isFetching()).toBe(0));

/**
 * Shows a list as a screen would. The subscription starts the first fetch and keeps the query
 * active, so that later invalidations fetch it again. `entries` reads the current result at each
 * call and so follows those updates.
 */
async function open<Entry, Cursor>(options: PagedQuery<Entry, Cursor>) {
  const observer = new InfiniteQueryObserver(queryClient, options);
  observer.subscribe(() => {});
  await atRest();
  const next = () => readNextPage(options.queryKey, observer.fetchNextPage);
  const entries = () => entriesOf(observer.getCurrentResult().data);
  async function readAll() {
    // Asks the observer anew in each round, because only the page just read tells whether another
    // follows.
    while (observer.getCurrentResult().hasNextPage) await next();
    return entries();
  }
  return { next, entries, readAll };
}

/** Makes the blocks, and does what the block stream does. */
async function announce(wallet: Address) {
  // The block number moves on before the account is touched, so that the fetches which the touch
  // sets off start with the new one in place.
  setLastBlock(mainnet, (await localnet.control.blocks()).seqno);
  onAccountsTouched(new Set([`${wallet}`]));
}

/**
 * What a test knows an entry by: its comment on TON, its signature on Solana. Jetton entries are
 * told apart by having no `type`, and must be readable, as their comment is decoded from the
 * payload. An unreadable TON or Solana entry gives undefined, which callers drop with `?? []`.
 */
const commentOf = (entry: FeedEntry | JettonEntry) => {
  if (!('type' in entry)) return readComment(Cell.fromBase64(entry.data!.forward_payload!));
  return entry.type === 'ton' ? entry.data?.operation.comment : entry.data?.signature;
};

describe.each([
  ['TON', (wallet: Address) => tonHistoryQuery(wallet, mainnet), undefined],
  ['both chains', (wallet: Address) => accountHistoryQuery(wallet, '', mainnet), undefined],
  ['a jetton', (wallet: Address) => jettonHistoryQuery(wallet, dollars, mainnet), dollars],
])('the history of %s', (_, query, jetton) => {
  test.each([false, true])(
    "always holds the ledger's newest entries in order; a next page on its way: %s",
    async (isPaging) => {
      const wallet = madeUpAddress(wallets++);
      const paid: string[] = [];
      async function pay(count: number) {
        for (let made = 0; made < count; made++) {
          // Newest first, as the list is. The number is worked out before the text goes in, so the
          // first payment is No. 1 and `paid[0]` is the one being made.
          paid.unshift(`No. ${paid.length + 1}`);
          await localnet.control.fund({ address: `${wallet}`, amount: '1000000', jetton, comment: paid[0] });
        }
        await announce(wallet);
      }
      // Paging takes a page in each of the five rounds. The list of both chains gains about 31
      // entries a time, so 70 payments would be used up before the third round, and no request
      // would be under way there.
      await pay(isPaging ? 170 : 70);
      const list = await open(query(wallet) as PagedQuery<FeedEntry | JettonEntry, unknown>);

      for (const count of [0, 1, 15, 16, 40]) {
        // Holds back this round's history answers until the payments are on the ledger, so that
        // the next page and the new entries cross.
        const gate = Promise.withResolvers<void>();
        const before = list.entries().length;
        if (isPaging) {
          intercept = (_body, answer) => gate.promise.then(() => answer);
          list.next();
          expect(queryClient.isFetching()).toBe(1);
        }
        await pay(count);
        gate.resolve();
        await atRest();
        const shown = list.entries().map(commentOf);
        // The list has to be an unbroken start of the ledger: a gap, a repeat or a swap fails
        // here, whatever the length.
        expect(shown).toEqual(paid.slice(0, shown.length));
        // Fewer than 16 new payments must cost no entry that was shown: with 16 before, 15 new
        // ones and a page on its way, at least 32 are due. From 16 on, older pages may go, and one
        // page is enough.
        expect(shown.length).toBeGreaterThanOrEqual(count < 16 ? before + count + Number(isPaging) : 16);
      }
      expect((await list.readAll()).map(commentOf)).toEqual(paid);
    },
    60_000,
  );
});

test('the sample wallet has 43 rows, and three transfers of dollars', async () => {
  const entries = await (await open(accountHistoryQuery(sample, '', mainnet))).readAll();
  const jettons = heldJettons(await fetchHintsFull(`${sample}`, false), getKnownJettons(false));
  // Only TON transactions that could be read are made into rows.
  const stored = entries.flatMap((entry) => (entry.type === 'ton' && entry.data) || []);
  const rows = formatTransactions(stored, { owner: `${sample}`, network: mainnet, jettons, relay: null });
  expect(rows).toHaveLength(43);
  expect([rows[0], rows.at(-1)].map((row) => row?.base.operation.comment)).toEqual([
    'Now we are even',
    'Withdrawal 20418',
  ]);
  expect(rows.filter(({ base }) => base.parsed.bounced)).toHaveLength(1);
  expect(rows.filter(({ isScam }) => isScam).map(({ symbolText }) => symbolText)).toEqual([' USD₮']);
  // In millionths of a dollar, newest first: 50, 200 and 1,500 dollars.
  expect(rows.filter(({ jettonMaster }) => jettonMaster?.address === dollars).map(({ item }) => item.amount)).toEqual([
    50_000_000n,
    200_000_000n,
    1_500_000_000n,
  ]);
  expect(rows.map(extraCurrencyFromTransaction).filter((sums) => sums?.[100])).toEqual([{ 100: 1_500_000_000n }]);

  const transfers = await (await open(jettonHistoryQuery(sample, dollars, mainnet))).readAll();
  expect(transfers.map(commentOf)).toEqual(['Thank you!', 'Summer house', 'For the bicycle']);
  // The owner's own transaction began the chain of messages.
  expect(transfers[0]?.data?.trace_id).toBe(stored.find(({ operation }) => operation.comment === 'Thank you!')?.hash);
  // Each entry that fails its schema leaves a line in the log, so an empty log means that all of
  // them were read.
  expect(getErrorLogs()).toEqual([]);
});

test('a payment costs one read of the account and one of the history, and a new token one of the hints', async () => {
  const wallet = madeUpAddress(wallets++);
  // Requests for the account, the history and the hints, in this order, since the last call:
  // reading the counts also sets them back to nothing.
  const counted = async () => {
    await atRest();
    const paths = Object.entries(await localnet.control.requests());
    return ['/lite', '/transactions', '/hints'].map((part) =>
      paths.reduce((sum, [path, count]) => sum + (path.includes(part) ? count : 0), 0),
    );
  };
  // The history is first in the cache, and so is touched before the account.
  const list = await open(accountHistoryQuery(wallet, '', mainnet));
  new QueryObserver(queryClient, accountLiteQuery(wallet, mainnet)).subscribe(() => {});
  new QueryObserver(queryClient, hintsFullQuery(wallet, mainnet)).subscribe(() => {});
  // Throws away the counts of the first fetches.
  await counted();

  await localnet.control.payment({ from: 'boris', to: `${wallet}`, amount: '5', jetton: dollars, comment: 'Token' });
  await announce(wallet);
  // The history has to know the account's last transaction too, yet it shares one read with the
  // account's own query. The hints are asked because the page holds a token transfer that the
  // cache didn't have.
  expect(await counted()).toEqual([1, 1, 1]);
  await localnet.control.payment({ from: 'alice', to: `${wallet}`, amount: '5', comment: 'Coins' });
  await announce(wallet);
  // The token transfer is in this answer again, but its id is in the cache by now, so the hints
  // are left alone.
  expect(await counted()).toEqual([1, 1, 0]);
  expect(list.entries().map(commentOf)).toEqual(['Coins', 'Token']);
});

test('entries that cannot be read are dropped alone, also where the next page begins', async () => {
  const wallet = madeUpAddress(wallets++);
  await localnet.control.history({ address: `${wallet}`, count: 20 });
  await announce(wallet);
  // Spoils the first page only, which holds No. 20 down to No. 5. Index 1 is No. 19, which loses
  // even its id and vanishes. Indexes 2, 3 and 15 are No. 18, 17 and 5, which keep their ids with
  // `data` null. The next page can thus begin at No. 5, and its readable copy there is dropped as
  // the entry already held.
  intercept = async (_body, answer) => {
    const { data } = await answer.json();
    intercept = undefined;
    data[1] = null;
    data[2].data.parsed.kind = 'sideways';
    data[3].data.operation.address = 'nobody';
    data[15].data.parsed.amount = '1e9';
    return Response.json({ data });
  };
  const entries = await (await open(tonHistoryQuery(wallet, mainnet))).readAll();
  const expected = [20, 16, 15, 14, 13, 12, 11, 10, 9, 8, 7, 6, 4, 3, 2, 1].map((number) => `No. ${number}`);
  expect(entries.flatMap((entry) => commentOf(entry) ?? [])).toEqual(expected);
  expect(getErrorLogs().length).toBeGreaterThan(0);
});

test('a service that has yet to hear of a payment on TON takes no entry away', async () => {
  const [wallet, address] = [madeUpAddress(wallets++), madeUpSolanaAddress(wallets++)];
  await localnet.control.fundSolana({ address, amount: '1000000000' });
  await localnet.control.history({ address: `${wallet}`, count: 3 });
  await announce(wallet);
  const list = await open(accountHistoryQuery(wallet, address, mainnet));
  expect(list.entries()).toHaveLength(4);

  // The first answer after the payment lacks all TON entries. One Solana entry doesn't fill a page
  // of 32, so the query takes this for a failure and keeps its list. Later answers pass unchanged,
  // and a further attempt brings the payment.
  intercept = async (_body, answer) => {
    intercept = undefined;
    const { data } = await answer.json();
    return Response.json({ data: data.filter(({ type }: FeedEntry) => type === 'solana') });
  };
  await localnet.control.payment({ from: 'alice', to: `${wallet}`, amount: '5', comment: 'Rent' });
  await announce(wallet);
  await atRest();
  expect(list.entries().map(commentOf)).toEqual(expect.arrayContaining(['Rent', 'No. 3', 'No. 2', 'No. 1']));
}, 30_000);

test('Solana entries that cannot be read end no history, though they fill a page', async () => {
  const [wallet, address] = [madeUpAddress(wallets++), madeUpSolanaAddress(wallets++)];
  await localnet.control.history({ address: `${wallet}`, count: 3 });
  await announce(wallet);
  // Makes the Solana payments newer than the three on TON, so that the first pages hold nothing
  // else.
  localnet.world.advance(60);
  for (let made = 0; made < 70; made++) {
    await localnet.control.fundSolana({ address, amount: `${1e9 + made}`, mint: made % 2 ? mints.usdc : undefined });
  }
  // Stays for every page. Without a valid time an entry is unreadable, but its signature and token
  // transfers still give the cursors their place. A full page without TON entries is no sign of a
  // service that lags behind.
  intercept = async (_body, answer) => {
    const { data } = await answer.json();
    for (const entry of data) if (entry.type === 'solana') entry.data.timestamp = 'never';
    return Response.json({ data });
  };
  const entries = await (await open(accountHistoryQuery(wallet, address, mainnet))).readAll();
  expect(entries.flatMap((entry) => commentOf(entry) ?? [])).toEqual(['No. 3', 'No. 2', 'No. 1']);
  // The 70 unreadable entries keep their places beside the 3 from TON.
  expect(entries).toHaveLength(73);
}, 60_000);

test.each([
  ['SOL', undefined],
  ['a Solana token', mints.usdc],
])(
  'the history of %s keeps its older pages for 2 new records, and drops them for 20',
  async (_, mint) => {
    const address = madeUpSolanaAddress(wallets++);
    const paid: string[] = [];
    async function pay(count: number) {
      for (let made = 0; made < count; made++) {
        paid.unshift((await localnet.control.fundSolana({ address, amount: `${1e9 + paid.length}`, mint })).signature);
      }
      // Sets the counts back, so that the next reading holds only what the invalidation below
      // causes.
      await localnet.control.requests();
      invalidateSolanaAccount(address, mainnet);
      await atRest();
    }
    await pay(40);
    const list = await open(solanaHistoryQuery(address, mint, mainnet));
    const shown = () => list.entries().map(({ signature }) => signature);
    await list.next();

    await pay(2);
    // Two pages of 16 and the 2 new ones, for a single request.
    expect(shown()).toEqual(paid.slice(0, 34));
    expect(await localnet.control.requests()).toEqual({ '/solana/transactions/mainnet': 1 });
    await pay(20);
    // 20 new records are more than the 16 of a page, so the newest page alone doesn't reach the
    // entries held, and only it remains.
    expect(shown()).toEqual(paid.slice(0, 16));
    await list.readAll();
    expect(shown()).toEqual(paid);
  },
  60_000,
);

test('a page of a Solana history is full, and the next begins after it, whatever it holds', async () => {
  const sent = Array.from({ length: 20 }, (_, index) => madeUpSolanaTransaction({ signature: `${index}` }));
  // One at the very start and two at the end of the first page, which holds 0 to 15. If they made
  // the page count as short, 16 to 19 would never be asked for.
  for (const odd of [0, 14, 15]) Object.assign(sent[odd]!, { nativeTransfers: null });
  intercept = ({ before }) => {
    const start = before ? Number(before) + 1 : 0;
    return Response.json(sent.slice(start, start + 16));
  };
  const entries = await (await open(solanaHistoryQuery(madeUpSolanaAddress(1), undefined, mainnet))).readAll();
  const readable = entries.filter(isReadable).map(({ signature }) => Number(signature));
  expect(readable).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 16, 17, 18, 19]);
});

test('each of the three cursors goes on after its own last entry', async () => {
  const ton = (lt: number) => ({ type: 'ton', data: madeUpTransaction({ received: {}, lt }) });
  const solana = (signature: string, mint?: string) => ({
    type: 'solana',
    data: madeUpSolanaTransaction({
      signature,
      tokenTransfers: mint
        ? [{ mint, fromUserAccount: '', fromTokenAccount: '', toTokenAccount: '', tokenAmount: 1 }]
        : [],
    }),
  });
  const many = (name: string) => Array.from({ length: 28 }, (_, index) => solana(`${name}${index}`));
  // Pages one and two have 30 entries, just enough to count as full with a limit of 32. The third
  // has 29 and ends the history.
  const pages = [
    [ton(9), ...many('a'), solana('usdc', SOLANA_USDC_MINT_DEVNET)],
    [...many('b'), ton(9), solana('other token', 'mint')],
    [...many('c'), ton(8)],
  ];
  const cursors: unknown[] = [];
  // `push` returns the new length, so the first request gets page 0.
  intercept = ({ cursor }) => Response.json({ data: pages[cursors.push(cursor) - 1] });
  const entries = await (
    await open(accountHistoryQuery(madeUpAddress(wallets++), madeUpSolanaAddress(1), mainnet))
  ).readAll();

  const [mint, after] = [SOLANA_USDC_MINT_MAINNET, { lt: '9', hash: ton(9).data.hash }];
  // The new wallet has no TON transaction, so the first cursor lacks `ton`. Page two brings only
  // the known `ton(9)` and no USDC, so those two cursors stand still. Its other token isn't USDC
  // and therefore moves the `solana` cursor. The devnet mint counts as USDC too, while the cursor
  // names the mainnet one.
  expect(cursors).toEqual([
    { solana: { before: null }, solanaToken: { before: null, mint } },
    { ton: after, solana: { before: 'a27' }, solanaToken: { before: 'usdc', mint } },
    { ton: after, solana: { before: 'other token' }, solanaToken: { before: 'usdc', mint } },
  ]);
  // The second page sends 30, but its `ton(9)` is the one that the page began after, and is
  // dropped.
  expect(entries).toHaveLength(30 + 29 + 29);
});

test('the history of both chains goes on without the node, and an account without transactions asks no service', async () => {
  await localnet.control.requests();
  expect((await open(tonHistoryQuery(madeUpAddress(wallets++), mainnet))).entries()).toEqual([]);
  expect(Object.keys(await localnet.control.requests()).join()).not.toContain('/transactions');

  // Enough failures to outlast repeated attempts. The first cursor then goes without `ton`, and
  // the service is asked all the same.
  await localnet.control.fault({ path: '/block/', status: 500, times: 1000 });
  const { entries } = await open(accountHistoryQuery(sample, '', mainnet));
  // Lifted before the check, so that a failed check doesn't leave the fault behind.
  await localnet.control.fault({ path: '/block/', times: 0 });
  expect(entries()).toHaveLength(32);
}, 30_000);
