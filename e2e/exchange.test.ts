/*
 * Runs the app's exchange client over HTTP against an exchange on a local network, which one
 * process-wide `localnet` provides to all tests here. Each test starts from a reset network and
 * empty logs, then steers it through `control`: planned answers, lost answers, deposits, blocks
 * and the clock. The first tests check how answers are read and which errors come out of them, the
 * middle ones that a retry makes no second order, and the last ones how the exchange itself moves
 * an order from deposit to payout.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { WalletAccount } from '@/core/appState/appState';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import { outsideCalls } from '@/platform/outside/calls';
import {
  ChangellyLimitError,
  createChangellyTransaction,
  failureText,
  fetchChangellyCurrencies,
  fetchChangellyEstimate,
  fetchChangellyTransactionDetails,
  fetchChangellyUserTransactions,
  resolveChangellyTransaction,
} from '@/screens/swap/exchange/data/client';
import { depositFormOf } from '@/screens/swap/exchange/data/deposit';
import { findOrders } from '@/screens/swap/exchange/data/findOrders';
import { closeOrder, createOrderMaker } from '@/screens/swap/exchange/data/orderActions';
import { madeUpOrder } from '@/testing/madeUpOrder';
import { Address } from '@/ton/address';
import { toNano } from '@/ton/coins';
import { internal } from '@/ton/tlb/message';
import { people, sampleWallets, sendFrom } from '../localnet/people';
import { solanaPeople } from '../localnet/solana/seed';
import { type Localnet, startLocalnet } from '../localnet/start';
import { dollarMaster } from '../localnet/ton/genesis';
import { jettonTransfer } from '../localnet/ton/jettons';
import { placeOrder } from '../src/testing/exchange';
import { fetchFrom } from '../src/testing/fetchFrom';
import { dollarsOf, dollarWallet } from '../src/testing/onChain';

// The app's client against the local exchange, over HTTP.

const me = sampleWallets.v5R1.wallet.address;
/**
 * Both addresses belong to one user: an order into `sol` pays out to `solanaAddress`, and has to
 * be closed as an order of that address too.
 */
const owner = { wallet: `${me}`, solanaAddress: solanaPeople.me.address, isTestnet: false };
const input = { fromCurrency: 'ton', toCurrency: 'usdton', network: 'ton', amount: '25' };

let localnet: Localnet;
// Port 0 has the system pick a free port, so the address is known only after the start. That is
// why `fetch` is stubbed from `localnet` in `beforeEach` and not at the top of the file.
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0, seeded: false });
});
afterAll(() => localnet.close());
// The error log and `outsideCalls` outlive a test, because they belong to imported modules. The
// array is emptied in place, as the app goes on pushing to that same object.
beforeEach(async () => {
  await localnet.control.reset();
  vi.stubGlobal('fetch', fetchFrom(localnet));
  clearAllErrorLogs();
  outsideCalls.length = 0;
});
afterEach(() => {
  vi.unstubAllGlobals();
  clearAllErrorLogs();
  outsideCalls.length = 0;
});

/**
 * The order of the members counts: `Object.values` keeps it, and the expected lists in the table
 * below are matched to it by position.
 */
const calls = {
  details: () => fetchChangellyTransactionDetails({ transactionId: 'one' }),
  resolve: () => resolveChangellyTransaction({ wallet: owner.wallet, transactionId: 'one' }),
  create: () => createChangellyTransaction({ ...input, ...owner, idempotencyKey: '1' }),
  estimate: () => fetchChangellyEstimate('usdton', 'ton', '25'),
  currencies: () => fetchChangellyCurrencies('ton'),
  list: () => fetchChangellyUserTransactions({ wallet: { ton: owner.wallet } }),
};
const refusal = { ok: false, error: 'No', message: '' };
const [invalid, status] = ['Invalid response format', expect.stringContaining('status 500')];

// Under status 200, a refusal is read as such by details, resolve and list alone; the other three
// find no valid payload in it. An empty array is invalid for currencies too, although that call
// takes a bare array.
test.each([
  // Details, resolve, create, estimate, currencies, list. A text is the message that is raised.
  [200, { some: 'thing' }, Array(6).fill(invalid)],
  [200, [], Array(6).fill(invalid)],
  [201, { ok: true }, Array(6).fill('Request failed')],
  [400, refusal, Array(6).fill('No')],
  [500, {}, Array(6).fill(status)],
  [200, refusal, ['No', 'No', invalid, invalid, invalid, 'No']],
])('status %i with %j', async (status, body, expected) => {
  // All six calls go out at once and each has to meet the fault, hence `Infinity`. Each catches
  // its own error, so one rejection doesn't hide the outcome of the others.
  await localnet.control.fault({ path: '/changelly/', status, body, times: Infinity });
  const outcomes = Object.values(calls).map((call) => call().catch((error) => error.message));
  expect(await Promise.all(outcomes)).toEqual(expected);
  // Nothing is asserted about the log for answers below 400. From 400 on, each of the six calls
  // must have left one entry with the status code.
  if (status < 400) return;
  expect(getErrorLogs().map(({ additionalData }) => additionalData)).toMatchObject(
    Array(6).fill({ statusCode: status }),
  );
});

test('a member may be null and never missing, and a refusal without words gets some', async () => {
  const order = madeUpOrder({ networkFee: null });
  const details = async (body: object, transactionId = order.id) => {
    await localnet.control.fault({ path: '/changelly/', status: 200, body });
    return fetchChangellyTransactionDetails({ transactionId }).catch((error) => error.message);
  };
  // The unknown member `more` is dropped from what the client returns; otherwise `toEqual` would
  // fail on it.
  expect(await details({ ok: true, data: { ...order, more: 1 } })).toEqual(order);
  expect(await details({ ok: true, data: order }, 'another')).toBe('The exchange names another order');
  // JSON leaves out a member that is `undefined`, so this answer lacks `networkFee`, while the
  // `null` above arrives as `null`.
  expect(await details({ ok: true, data: { ...order, networkFee: undefined } })).toBe(invalid);
  expect(await details({ ...refusal, error: '' })).toBe('Unknown error occurred');
});

test('an entry that cannot be read hides itself alone, and an order like that stops a deletion', async () => {
  const order = madeUpOrder({});
  const data = [order, { ...order, payinAddress: null }];
  const { keys, wallet } = sampleWallets.v5R1;
  const account = { address: wallet.address, publicKey: keys.publicKey } as WalletAccount;
  // The fault answers twice: the list takes the first answer and drops the entry without a deposit
  // address, which leaves the second for `findOrders`. That one rejects instead, since a dropped
  // entry could be an order still open.
  await localnet.control.fault({ path: '/changelly/transactions', status: 200, body: { ok: true, data }, times: 2 });
  expect(await calls.list()).toEqual([order]);
  await expect(findOrders(account, owner)).rejects.toThrow(invalid);
  const currencies = await calls.currencies();
  const body = [{ ticker: 'odd' }, ...currencies];
  await localnet.control.fault({ path: '/changelly/currencies', status: 200, body });
  expect(await calls.currencies()).toEqual(currencies);
});

test('an amount out of range raises its own type of error', async () => {
  // The limits here are 12.4 and 40000, so 1 is below the minimum, 40001 is above the maximum, and
  // the 25 used elsewhere passes.
  const failure = (amount: string) => fetchChangellyEstimate('usdton', 'ton', amount).catch((error) => error);
  expect(await failure('1')).toBeInstanceOf(ChangellyLimitError);
  expect(await failure('1')).toMatchObject({ limitType: 'min', limits: { min: { from: '12.4' } } });
  expect(await failure('40001')).toMatchObject({ limitType: 'max', limits: { max: { from: '40000' } } });

  // An empty `limits` still gives the general text about limits. A message that merely speaks of a
  // minimum, without `limits`, doesn't make a `ChangellyLimitError`.
  await localnet.control.fault({ path: '/changelly/', status: 400, body: { ok: false, limits: {} } });
  expect(await failure('1')).toMatchObject({ message: 'Amount exceeds limits', errorCode: 'changelly_api_error' });
  await localnet.control.fault({ path: '/changelly/', status: 400, body: { ...refusal, message: 'Minimum is 5' } });
  expect(await failure('1')).not.toBeInstanceOf(ChangellyLimitError);
});

test('an order whose answer was lost is not given out ten minutes later', async () => {
  const makeOrder = createOrderMaker();
  await localnet.control.lose({ path: '/changelly/transaction/create' });
  await expect(makeOrder(input, owner)).rejects.toThrow();
  // Only `Date` is faked, since HTTP needs real timers to finish. `finally` brings the real clock
  // back even if the order fails.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 600_000 });
  const { id } = await makeOrder(input, owner).finally(vi.useRealTimers);
  // Two orders exist: the exchange did make the first one, whose answer was lost, and the user is
  // given the id of the second.
  expect(await localnet.control.exchangeOrders()).toMatchObject([{ id: expect.not.stringMatching(id) }, { id }]);
});

test('a lost answer or failed details make no second order, and the same input later does', async () => {
  const makeOrder = createOrderMaker();
  await localnet.control.lose({ path: '/changelly/transaction/create' });
  await expect(makeOrder(input, owner)).rejects.toThrow();
  await localnet.control.fault({ path: '/changelly/transaction/details', status: 503 });
  await expect(makeOrder(input, owner)).rejects.toThrow();
  // The third try returns the order that the first one had made, so three calls leave one order.
  // Once it has been given out, the same input stands for a new order.
  const first = await makeOrder(input, owner);
  expect(await localnet.control.exchangeOrders()).toMatchObject([first]);
  expect((await makeOrder(input, owner)).id).not.toBe(first.id);
});

test('an order into Solana pays out there and is closed from there, and only mainnet is reported', async () => {
  const makeOrder = createOrderMaker();
  const onTestnet = { ...owner, wallet: me.toString({ testOnly: true }), isTestnet: true };
  await makeOrder(input, onTestnet);
  expect(outsideCalls).toEqual([]);

  const { id, payoutAddress } = await makeOrder({ ...input, toCurrency: 'sol' }, owner);
  expect(payoutAddress).toBe(owner.solanaAddress);
  expect(JSON.stringify(outsideCalls)).toContain(id);
  // `toCurrency` decides under which of the two addresses the order is looked up, so the right id
  // with `ton` finds nothing.
  await expect(closeOrder({ transactionId: id, toCurrency: 'ton' }, owner)).rejects.toThrow('Order not found');
  await closeOrder({ transactionId: id, toCurrency: 'sol' }, owner);
  expect((await localnet.control.exchangeOrders()).map(({ status }) => status)).toEqual(['waiting', 'resolved']);
});

test("the user reads the relay's own words, and never those of a failed call", async () => {
  const unread = 'Check your internet connection';
  // A JSON body with an `error` supplies the words whatever its status, 500 or 200. An empty 503,
  // a page of HTML and a `fetch` that rejects all end in the general text.
  for (const [fault, words] of [
    [{ status: 500, body: { error: 'Not now' } }, 'Not now'],
    [{ status: 200, body: { ok: false, error: 'Closed', message: '' } }, 'Closed'],
    [{ status: 503 }, unread],
    [{ status: 200, body: '<h1>Maintenance</h1>' }, unread],
  ] as const) {
    await localnet.control.fault({ path: '/changelly', ...fault });
    expect(await calls.resolve().catch(failureText)).toBe(words);
  }
  vi.stubGlobal('fetch', async () => Promise.reject(new TypeError('Failed to fetch')));
  expect(await calls.resolve().catch(failureText)).toBe(unread);
});

test('the local exchange goes by its ledger and its clock', async () => {
  const { control } = localnet;
  const place = async (deposit?: { amount: string; jetton?: string }) => {
    const { payinAddress: address } = await placeOrder(localnet, { wallet: owner.wallet });
    if (deposit) await control.fund({ address, ...deposit });
  };
  // Two exact deposits of 25 TON finish. One that is a single nano short is held, and so is one
  // with the right number of units but in dollars. The last order gets no deposit and has expired
  // once the hour is over.
  await place({ amount: '25000000000' });
  await place({ amount: '25000000000' });
  await place({ amount: '24999999999' });
  await place({ amount: '25000000000', jetton: `${dollarMaster.mainnet}` });
  await place();
  await control.blocks({ count: 30 });
  await control.clock({ advance: 3600 });

  const statuses = (await control.exchangeOrders()).map(({ status }) => status);
  expect(statuses).toEqual(['finished', 'finished', 'hold', 'hold', 'expired']);
  // Each finished order pays 61,775,000 units, which is 61.775 dollars at six decimals.
  expect(dollarsOf(localnet, me)).toBe(2n * 61_775_000n);
  // The list has the newest order first and leaves out the finished ones.
  expect(await calls.list()).toMatchObject([{ status: 'expired' }, { status: 'hold' }, { status: 'hold' }]);
});

test.each(['ton', 'usdton'])(
  'a deposit in %s that is signed at the last moment comes in time',
  async (fromCurrency) => {
    const { control, world } = localnet;
    const [payer, chain] = [people.boris, world.ton.mainnet];
    const { address } = payer.wallet;
    // The same number funds the payer with 99 TON and, at six decimals, with 99,000 dollars. Coins
    // are needed in both cases, as a message to the dollar wallet has to carry some.
    for (const jetton of [undefined, `${dollarMaster.mainnet}`])
      await control.fund({ address: `${address}`, amount: '99000000000', jetton });
    await control.blocks({ count: 4 });
    const order = await placeOrder(localnet, {
      wallet: owner.solanaAddress,
      fromCurrency,
      toCurrency: 'sol',
      amount: '35',
    });
    const wallet = dollarWallet(localnet, address);
    const form = depositFormOf(order, owner, { master: dollarMaster.mainnet, wallet });

    // Moves the clock to one second before the deposit form runs out. With `validUntil` at 1300
    // and the time at 1000, it advances by 299.
    await control.clock({ advance: Number(form!.params.validUntil) - 1 - world.now() });
    const to = Address.parse(order.payinAddress);
    const coins = internal({ to, value: toNano('35'), bounce: false });
    const dollars = jettonTransfer({ wallet, from: address, to, amount: 35_000_000n });
    sendFrom(chain, payer, world.now(), fromCurrency === 'ton' ? coins : dollars);
    // Six steps of 5 seconds take the clock at least 30 seconds on, well past `validUntil`, and
    // the order must still count the deposit instead of expiring.
    for (let block = 0; block < 6; block++) {
      await control.blocks({ count: 1 });
      await control.clock({ advance: 5 });
    }
    expect(await control.exchangeOrders()).toMatchObject([{ status: 'confirming' }]);
  },
);
