/*
 * Runs createOrderPayment against a mocked exchange client and a mocked deposit search, on a fake
 * clock. The table test presses "Send" while the order is payable, keeps the deposit that openForm
 * received, changes the world, and then checks both the old form's isDue and a fresh "Send" from a
 * second page. Two further tests cover the page's own newer order and a page no longer in use.
 * Payment marks live in the shared root store, so they are cleared after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { UnreadableAnswerError } from '@/core/service/schemas';
import { rootStore } from '@/core/stores/rootStore';
import { changellyEventsAtom, markAsPaid } from '@/sync/exchange/marks';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { friend, owner } from '@/testing/madeUpHistory';
import { madeUpOrder } from '@/testing/madeUpOrder';
import { HttpError } from '@/ton/client/http';
import { fetchChangellyTransactionDetails } from './client';
import { findDeposit } from './findDeposit';
import { createOrderPayment, type OrderPage } from './payOrder';

// Vitest hoists these calls above the imports, so payOrder gets the same mocked functions that the
// tests program here.
vi.mock('./client');
vi.mock('./findDeposit');

const order = madeUpOrder();
const me = { wallet: `${owner}`, isTestnet: false };
const silent = new HttpError('Nobody answers', null);
const broken = new HttpError('Request failed', 502);
const unreadable = new UnreadableAnswerError('No JSON');
const unknown = new HttpError('No such order', 404);

/** What the exchange says of the order from now on, or how it fails. */
const exchangeSays = (answer: Partial<ChangellyTransaction> | Error) =>
  vi.mocked(fetchChangellyTransactionDetails).mockImplementation(async () => {
    // The rejection comes from inside the async function, so it reaches the payment as a failed
    // request would.
    if (answer instanceof Error) throw answer;
    return madeUpOrder(answer);
  });
/** The wallet's history has a deposit that no mark here tells of. */
const paidOnOtherPhone = () =>
  vi.mocked(findDeposit).mockImplementation(async () => {
    // The mark is set only while the search runs. The payment must therefore read the mark after
    // the search has ended, as it ignores the returned true.
    markAsPaid(order, me);
    return true;
  });

beforeEach(() => {
  // At its creation time the order isn't expired; only the "time is up" case moves the clock on.
  vi.useFakeTimers({ now: Date.parse(order.createdAt) });
  vi.mocked(findDeposit).mockResolvedValue(false);
});
afterEach(() => {
  vi.useRealTimers();
  // Without this, an order marked as paid in one case would still count as paid in the next.
  rootStore().set(changellyEventsAtom, null);
});

function openPage({ isInUse = true, newest = order } = {}) {
  const page = {
    isInUse: () => isInUse,
    newest: () => newest,
    show: vi.fn(),
    showFailure: vi.fn(),
    openForm: vi.fn<OrderPage['openForm']>(),
  };
  const situation = { isLedger: false, isAfterCreation: false };
  const payment = createOrderPayment({ ...page, order, owner: me, situation, dollars: null });
  return { ...page, payment };
}

/** What a promise comes to, whatever is waited for on the way. */
async function ending(work: Promise<unknown> | boolean): Promise<unknown> {
  // The catch is attached before the timers run, so a rejection is handled in time and comes out
  // as its message, comparable with true and false.
  const end = Promise.resolve(work).catch((error) => error.message);
  // A failed read may be repeated after a pause; on the fake clock that pause ends only when the
  // timers are run.
  await vi.runAllTimersAsync();
  return end;
}

const REFUSED = 'Signing refused: changed';
/**
 * Gives a function, because the table is built before any test runs and the answer must change in
 * the middle of one.
 */
const end = (status: string) => () => exchangeSays({ status });
const wait = () => {
  exchangeSays({});
  // An order with less than a second left counts as expired.
  vi.setSystemTime(Date.parse(order.expiresAt));
};

// The third column names the one page callback that a new "Send" reaches, the fourth what isDue of
// the form already open ends with. They can differ: with a silent exchange a new "Send" shows the
// failure, while the open form falls back on the page's newest order and gets true.
test.each<[string, () => unknown, whenSent: 'form' | 'latest' | 'failure', atTheLastMoment: unknown]>([
  ['nothing has changed', () => exchangeSays({}), 'form', true],
  ['another phone has paid', paidOnOtherPhone, 'latest', false],
  ['the exchange has seen a deposit', end('confirming'), 'latest', false],
  ['it is through', end('finished'), 'latest', false],
  ['it was closed', end('resolved'), 'latest', REFUSED],
  ['it asks for more', () => exchangeSays({ amountExpectedFrom: '26' }), 'latest', REFUSED],
  ['it asks for another address', () => exchangeSays({ payinAddress: `${owner}` }), 'latest', REFUSED],
  ['it pays somebody else', () => exchangeSays({ payoutAddress: `${friend}` }), 'latest', REFUSED],
  ['its time is up', wait, 'latest', REFUSED],
  ['the exchange knows no such order', () => exchangeSays(unknown), 'failure', REFUSED],
  // It has named the terms when "Send" was pressed.
  ['the exchange is silent', () => exchangeSays(silent), 'failure', true],
  ['the exchange is out of order', () => exchangeSays(broken), 'failure', true],
  ['its answers are unreadable', () => exchangeSays(unreadable), 'failure', REFUSED],
])('an order when %s', async (_, change, whenSent, atTheLastMoment) => {
  exchangeSays({});
  const { payment, openForm } = openPage();
  await ending(payment.send());
  // The second argument of openForm is the deposit, whose isDue the send screen asks.
  const deposit = openForm.mock.lastCall![1];

  change();
  expect(await ending(deposit.isDue())).toBe(atTheLastMoment);
  // Silence brings back no terms that have changed.
  if (atTheLastMoment === REFUSED) {
    // Silence alone would fall back on the page's order, which is still payable here. The refusal
    // has to come from what the deposit remembers of the earlier change.
    exchangeSays(silent);
    expect(await ending(deposit.isDue())).toBe(REFUSED);
    change();
  }

  // A new page has its own spies and its own deposit, so neither the show calls made by isDue
  // above nor the remembered refusal count here.
  const later = openPage();
  await ending(later.payment.send());
  const { openForm: form, show: latest, showFailure: failure } = later;
  const called = Object.entries({ form, latest, failure }).filter(([, { mock }]) => mock.calls.length > 0);
  expect(called.map(([name]) => name)).toEqual([whenSent]);
});

test('a silent exchange brings back no terms that the page has seen to change since', async () => {
  exchangeSays({});
  // The exchange still reports a payable order at "Send", so the form opens; only newest() knows
  // that the order is closed.
  const { payment, openForm } = openPage({ newest: madeUpOrder({ status: 'resolved' }) });
  await ending(payment.send());
  exchangeSays(silent);
  expect(await ending(openForm.mock.lastCall![1].isDue())).toBe(REFUSED);
});

test('no form opens over another screen or for another wallet', async () => {
  exchangeSays({});
  // isInUse is asked after the order has been read, so a payable order must still lead to neither
  // callback.
  const { payment, openForm, show } = openPage({ isInUse: false });
  await ending(payment.send());
  expect([openForm.mock.calls, show.mock.calls]).toEqual([[], []]);
});
