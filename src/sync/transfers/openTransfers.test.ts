/*
 * Makes payments through `rig.openTransfers` on a local chain while servers, clocks, storage or
 * the app itself misbehave, then compares what the caller, the listeners, the stored records and
 * the chain say. A payment takes its state from `prepare`, is signed from it, and hands the same
 * state back in `post`, which can thus refuse one that has become too old. `rig`, `news` and
 * `isReading` are renewed before each case. A case that wants news after `rig.restart()` has to
 * call `listen` again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renewRootStore } from '@/core/stores/rootStore';
import { buildTransfer, type TransferDraft, transferTimeout } from '@/screens/transfer/data/buildTransfer';
import { mainnet, openPaymentRig, type PaymentRig, personOf } from '@/testing/paymentRig';
import { Address } from '@/ton/address';
import { CATCH_UP_MS } from '@/ton/client/http';
import { commentBody } from '@/ton/comment';
import { WalletVersions } from '@/ton/wallets/versions';
import { type Person, sampleWallets } from '../../../localnet/people';
import { pay } from '../../../localnet/ton/treasury';
import type { PostRequest, RecordDraft } from './createOpenTransfers';
import { pendingTransactionsState } from './pendingTransfers';

const friend = new Address(0, new Uint8Array(32).fill(1));
const me = personOf('me', WalletVersions.v5R1);
/**
 * Its transfers carry no expiry. The same sequence number and content therefore sign to the same
 * bytes, and one that was given up can still land much later.
 */
const old = sampleWallets.v1R1;
/**
 * These sums need not agree with the message: `sign` sends 10^9 nanotons, while this record says
 * 1. The cases look at statuses and bodies, not at the amounts.
 */
const plain: RecordDraft = { fees: 1n, amount: -1n, address: friend, body: null };

// Some play a thousand blocks.
vi.setConfig({ testTimeout: 120_000, hookTimeout: 120_000 });

let rig: PaymentRig;
let news: string[];
/**
 * While this is false, the listener leaves `heard` uncalled, so an outcome counts as unread and is
 * told again after the next start.
 */
let isReading: boolean;

/**
 * Subscribes to whatever `rig.openTransfers` is at the time of the call. A correction of an
 * earlier word gets a suffix, so that "lapsed" followed by "sent, after all" shows both the order
 * and the change of mind.
 */
const listen = () =>
  rig.openTransfers.listen(({ outcome, isCorrection, heard }) => {
    news.push(outcome.status + (isCorrection ? ', after all' : ''));
    if (isReading) heard();
  });

beforeEach(async () => {
  rig = await openPaymentRig();
  // Each wallet gets 10^10 nanotons, enough for several payments of 10^9 with their fees. The
  // three seconds after it let the money arrive before anything is signed.
  for (const { wallet } of [me, old]) pay(rig.chain, { to: wallet.address, value: 10n ** 10n });
  await rig.pass(3);
  news = [];
  isReading = false;
  listen();
});
// The spies sit on the rig's own store and client, so they go first. Returning the promise makes
// the runner wait for the rig to close before the next case opens another.
afterEach(() => {
  vi.restoreAllMocks();
  return rig.close();
});

const prepare = ({ wallet }: Person = me) => rig.run(rig.openTransfers.prepareSigning(wallet, mainnet));

/**
 * Signs without posting, so that a case can change the world in between. The expiry is counted
 * from `state.now`, the time that `prepareSigning` settled on, so a wrong clock there ends up in
 * the signature. `draft` is spread last and may replace the messages.
 */
async function sign(from = me, draft: Partial<TransferDraft> = {}): Promise<PostRequest> {
  const state = await prepare(from);
  const messages = [
    { target: friend.toString(), amount: 10n ** 9n, amountAll: false, payload: null, stateInit: null, bounce: false },
  ];
  const signing = { seqno: state.seqno, timeout: transferTimeout(state.now), secretKey: from.keys.secretKey };
  return {
    transfer: buildTransfer({ wallet: from.wallet, messages, ...draft }, signing),
    network: mainnet,
    state,
    record: plain,
    recipients: [friend],
  };
}

const post = (request: PostRequest) => rig.run(rig.openTransfers.post(request));
const send = async (...args: Parameters<typeof sign>) => post(await sign(...args));
const records = ({ wallet }: Person = me) => pendingTransactionsState.get(wallet.address, mainnet);
/**
 * Counts the requests since the last reading, and none is 0. A bare `await posts()` in a case
 * therefore only sets the count back.
 */
const posts = async () => (await rig.control.requests())['/send'] ?? 0;
/** For as long as a server may only be behind. */
const refusal = { path: '/send', status: 400, times: 1 + CATCH_UP_MS.length };
/**
 * The server answers as if it had taken the transfer, but the chain never gets it, so the caller
 * can learn no more than "unknown". Zero times lifts the fault.
 */
const swallowPosts = (times = 1000) => rig.control.fault({ path: '/send', status: 200, body: { status: 1 }, times });

test('without faults a transfer is posted once, and its record follows it', async () => {
  const statuses: unknown[] = [];
  // The status is read inside `onTaken`, because by the time `post` resolves the record already
  // says "sent".
  const outcome = await post({ ...(await sign()), onTaken: () => statuses.push(records()[0]?.status) });
  await rig.pass(60);

  const { lt } = rig.historyOf(me.wallet.address)[0]!;
  expect(outcome).toMatchObject({ status: 'sent', missing: 0, lt });
  expect([statuses, await posts(), news]).toEqual([['pending'], 1, []]);
  expect(records()).toMatchObject([{ seqno: 0, status: 'sent', lt }]);
  expect(rig.paid).toEqual([`${friend}`]);
});

test.each<RecordDraft['body']>([
  {
    type: 'token',
    jetton: { master: friend, wallet: friend, symbol: 'bn=1', decimals: null },
    target: friend,
    amount: 5n,
    comment: null,
  },
  { type: 'payload', cell: commentBody('Lunch'), stateInit: null, extraCurrency: { 100: 7n } },
])('a record of kind $type is back after a reboot and after a restart', async (body) => {
  // A swallowed post leaves the record pending, which gives both kinds of new start something to
  // bring back.
  await swallowPosts();
  await post({
    ...(await sign()),
    record: { ...plain, fees: { type: 'gasless', value: 3n }, messageTarget: friend, body },
  });
  const before = records();
  expect(before).toMatchObject([{ status: 'pending', body }]);

  // Only the state in memory is renewed here, and `resume` has to fill it from what is still held.
  // `rig.restart()` below goes further and leaves only the storage to read from. Either way
  // bigints, addresses and cells must come back equal, and the open transfer must still bar
  // signing.
  renewRootStore();
  rig.openTransfers.resume();
  expect(records()).toEqual(before);
  rig.restart();
  expect(records()).toEqual(before);
  await expect(prepare()).rejects.toMatchObject({ reason: 'earlierOpen' });
});

test('the row of a batch that left in part says so, also after a restart', async () => {
  // Hides the imported `pay` within this case; here it is the part that both messages share.
  const pay = { amount: 10n ** 9n, amountAll: false, payload: null, stateInit: null, bounce: false };
  // There is no such workchain.
  const targets = [friend, new Address(5, friend.hash)];
  const messages = targets.map((target) => ({ ...pay, target: target.toString() }));
  expect(await send(me, { messages })).toMatchObject({ status: 'sent', missing: 1 });
  const row = { status: 'sent', messageCount: 2, missing: 1 };
  expect(records()).toMatchObject([row]);
  rig.restart();
  expect(records()).toMatchObject([row]);
});

test('what has landed has its row until it is listed, after a restart in the history alone, and bars nothing', async () => {
  const { lt } = (await send()) as { lt: bigint };
  for (const begin of [
    () => rig.restart(),
    () => {
      renewRootStore();
      rig.openTransfers.resume();
    },
  ]) {
    begin();
    expect(records()).toMatchObject([{ status: 'sent', lt, isPast: true }]);
  }
  // The phone's clock is slow. No earlier payment may seem to be newer.
  rig.clockError = -25_000;
  // `historyOf` puts the newest first, so index 1 below is the payment before this one. With the
  // phone's clock set back, its bare time could fall before that payment, and the rows would swap
  // places.
  expect(await send()).toMatchObject({ status: 'sent' });
  expect(records()[1]!.time).toBeGreaterThan(rig.historyOf(me.wallet.address)[1]!.now);

  for (const { id } of records()) rig.openTransfers.setListed(id);
  rig.restart();
  expect([records(), news]).toEqual([[], []]);
});

test('a device that is full gives up the rows of what has landed, whichever wallet has sent it', async () => {
  await send();
  const sizeOf = (key: string) => rig.store.getString(key)?.length ?? 0;
  // Room for one and a half records. If one takes 400 characters, the limit is 600, and a second
  // of the same size would make 800 and throw. Another wallet can thus store its transfer only
  // once the landed row has gone.
  const room = 1.5 * sizeOf(rig.store.keys()[0]!);
  // Bound before the spy replaces it; otherwise the mock would call itself.
  const set = rig.store.set.bind(rig.store);
  vi.spyOn(rig.store, 'set').mockImplementation((key, value) => {
    const others = rig.store.keys().filter((other) => other !== key);
    if (others.reduce((sum, other) => sum + sizeOf(other), `${value}`.length) > room)
      throw new Error('The device is full');
    set(key, value);
  });
  expect(await send(old)).toMatchObject({ status: 'sent' });
  expect(await send()).toMatchObject({ status: 'sent' });
  rig.restart();
  listen();
  expect(await send()).toMatchObject({ status: 'sent' });
  expect(news).toEqual([]);
});

test('the oldest wallet is followed through a restart, though it has no get-method', async () => {
  await send(old);
  await swallowPosts();
  await send(old);
  rig.restart();
  listen();
  // A transaction of the wallet that is not the awaited transfer. It must not pass for a landing,
  // and the news stays "lapsed", since bytes without expiry can still land.
  pay(rig.chain, { to: old.wallet.address, value: 10n ** 9n });
  await rig.pass(300);
  expect(news).toEqual(['lapsed']);
});

test('a transfer without expiry lapses only on a look that worked, and one that lands then refuses no later payment', async () => {
  await rig.control.postpone({ blocks: 900 });
  const outcome = await send(old);
  await rig.control.fault({ path: '/block/', status: 500, times: 1000 });
  await rig.pass(400);
  expect([news, records(old)[0]?.status]).toEqual([[], 'pending']);

  // The 400 seconds before this were long enough to lapse, but no look at the chain had worked.
  // Once blocks can be read again, five seconds suffice.
  await rig.control.fault({ path: '/block/', times: 0 });
  await rig.pass(5);
  expect([news, records(old)[0]?.status]).toEqual([['lapsed'], 'timed-out']);
  expect(outcome.status === 'unknown' && (await outcome.next)).toEqual({ status: 'lapsed' });
  expect(await prepare(old)).toMatchObject({ seqno: 0 });

  // Sets the count back, so that the 0 below proves that the late landing came from the first
  // posting and that nothing was posted again after the lapse.
  await posts();
  await rig.pass(7200);
  expect([news, await posts()]).toEqual([['lapsed', 'sent, after all'], 0]);
  expect(records(old)).toMatchObject([{ status: 'sent' }]);
  expect(await send(old)).toMatchObject({ status: 'sent' });
});

test('one that a wrong clock has signed for a year bars its wallet for minutes', async () => {
  rig.isStreamSilent = true;
  rig.restart();
  listen();
  // Every server is 365 × 86,400 seconds ahead, and with the stream silent nothing contradicts
  // them. `sign` takes its expiry from that time.
  rig.wrongClocks = { share: 1, seconds: 31_536_000, blocks: 0 };
  await swallowPosts();
  const early = await sign();
  const outcome = post(early);
  await rig.pass(10);
  rig.wrongClocks = { share: 0, seconds: 0, blocks: 0 };
  expect(await outcome).toMatchObject({ status: 'unknown' });
  await rig.pass(400);
  expect([news, records()[0]?.status]).toEqual([['lapsed'], 'timed-out']);

  await swallowPosts(0);
  expect(await send()).toMatchObject({ status: 'sent' });
  // The later payment has used up the sequence number, so the chain rejects the early one although
  // its signature is good for a year. That is why it was harmless to stop waiting for it.
  expect(() => rig.chain.send(early.transfer.external)).toThrow();
  expect(rig.historyOf(friend)).toHaveLength(1);
});

test('nothing is sent by whoever began to pay before one that was given up was seen to land', async () => {
  await rig.control.postpone({ blocks: 400 });
  await send(old);
  await rig.pass(305);
  const signedBefore = await sign(old, { text: 'Again' });
  await rig.control.fault({ path: '/account/', status: 500, times: 1000 });
  await rig.pass(100);
  expect(news).toEqual(['lapsed']);

  // The expectation is attached before time passes, so the rejection finds a handler when it
  // comes. This call began while the account couldn't be read and the landing was still unseen.
  const preparing = expect(prepare(old)).rejects.toMatchObject({ reason: 'overtaken' });
  await rig.pass(5);
  await rig.control.fault({ path: '/account/', times: 0 });
  await rig.pass(5);
  await preparing;
  await expect(post(signedBefore)).rejects.toMatchObject({ reason: 'overtaken' });
  expect([news, await prepare(old)]).toMatchObject([['lapsed', 'sent, after all'], { seqno: 1 }]);
});

test.each(['has closed its screen', 'has started the app anew'])(
  'whoever %s, and confirms again before the transfer lands, pays once',
  async (reason) => {
    // The screen is gone from the start, so the outcome goes to the listeners instead of this
    // caller.
    void rig.openTransfers.post({ ...(await sign()), dismissed: AbortSignal.abort() });
    if (reason.includes('anew')) {
      await rig.pass(0.5);
      rig.restart();
      listen();
    }
    // Taken before the landing, as a confirmation screen would hold it. The state signed later has
    // the right sequence number, and only this older count reveals that the user decided without
    // knowing of the first payment.
    const landings = rig.openTransfers.landings();
    // The user enters the passcode.
    await rig.pass(10);
    expect(news).toEqual(['sent, after all']);
    const again = await sign();
    const posting = post({ ...again, state: { ...again.state, landings } });
    await expect(posting).rejects.toMatchObject({ reason: 'overtaken' });
    expect(await send()).toMatchObject({ status: 'sent' });
  },
);

test('one without expiry that is signed again to the same bytes is one payment, and both callers hear the same', async () => {
  await swallowPosts();
  // The first caller gets no further than "unknown" and keeps `final`. The second posting has the
  // same bytes, so its landing settles both, and the sequence number moves by one, not two.
  const first = await send(old);
  await rig.pass(300);
  await swallowPosts(0);

  const second = await send(old);
  expect(second).toMatchObject({ status: 'sent' });
  expect(first.status === 'unknown' && (await first.final)).toEqual(second);
  expect(news).toEqual(['lapsed']);
  expect(await prepare(old)).toMatchObject({ seqno: 1 });
});

test('nothing is signed or posted from a state that is older than the last outcome', async () => {
  const stale = await sign();
  await send();
  await expect(post(stale)).rejects.toMatchObject({ reason: 'outdated' });

  rig.restart();
  // The servers now answer from before the payment, when the number was 0. What was stored must
  // keep `prepareSigning` from taking that answer.
  await rig.control.lag({ blocks: 3 });
  expect(await prepare()).toMatchObject({ seqno: 1 });
});

test('what has just come can be paid with while servers are behind, and what comes next is not waited for', async () => {
  pay(rig.chain, { to: me.wallet.address, value: 10n ** 12n });
  await rig.pass(3);
  const block = rig.chain.newest.seqno;
  await rig.control.lag({ blocks: 5 });
  vi.spyOn(rig.client, 'getLastBlock').mockRejectedValueOnce(new Error('No answer'));
  const state = await prepare();
  // The block must be exactly the newest at the time of asking, not a later one. The balance shows
  // that the incoming 10^12 is counted, as the wallet held only about 10^10 before.
  expect([state.block, state.balance > 10n ** 12n]).toEqual([block, true]);
});

test('a server that has yet to hear of the last payment refuses none that follows it', async () => {
  for (const blocks of [1, 2]) {
    await send();
    const next = await sign();
    await rig.control.lag({ blocks });
    expect(await post(next)).toMatchObject({ status: 'sent' });
    await rig.control.lag({ blocks: 0 });
  }
});

test('what a server had signed for a later turn is over before the next payment can make it due', async () => {
  await send();
  // The true number is 1 after one payment, so this one is signed for a turn that has yet to come.
  // The next payment makes 2 due, and by then the early one must have expired, or the friend would
  // be paid three times.
  vi.spyOn(me.wallet, 'getSeqno').mockResolvedValueOnce(2);
  const early = await sign();
  expect(await post(early)).toMatchObject({ reason: 'refused' });
  expect(await send()).toMatchObject({ status: 'sent' });
  expect(() => rig.chain.send(early.transfer.external)).toThrow();
  expect(rig.historyOf(friend)).toHaveLength(2);
});

test.each([false, true])(
  'what was refused and lands is told after all (the user tries again: %s)',
  async (triesAgain) => {
    await send();
    // The server refuses and yet delivers, and the chain takes the transfer up 15 blocks later.
    // The refusal is thus honest to the caller at first and has to be corrected.
    await rig.control.lose(refusal);
    await rig.control.postpone({ blocks: 15 });
    expect(await send()).toMatchObject({ status: 'notSent', reason: 'refused' });
    if (triesAgain) {
      await swallowPosts();
      expect(await send()).toMatchObject({ status: 'notSent', reason: 'overtaken' });
      // The second may have been another payment, which is still to be made.
      expect(records()).toContainEqual(expect.objectContaining({ status: 'timed-out', isUnread: true }));
    }
    await rig.pass(15);
    expect(news).toEqual(['sent, after all']);
    expect(rig.historyOf(friend)).toHaveLength(2);
  },
);

test('what the user has not read is told after each start, and never again once that is read', async () => {
  await send();
  await swallowPosts();
  // An unlisted transfer has no row, so `records()` shows the earlier payment alone. It is
  // followed and reported all the same.
  await post({ ...(await sign()), isUnlisted: true });
  expect(records()).toMatchObject([{ status: 'sent' }]);
  await rig.pass(400);
  expect(news.splice(0)).toEqual(['notSent']);

  isReading = true;
  // The first start tells it once more and `heard` is called; the second start has nothing left to
  // tell. The expired transfer bars no signing in either round.
  for (const told of [['notSent'], []]) {
    rig.restart();
    listen();
    expect([news.splice(0), await prepare()]).toMatchObject([told, { seqno: 1 }]);
  }
});

test('no time that the stream alone names ends a transfer that can still land', async () => {
  rig.streamLead = 3600;
  await rig.control.postpone({ blocks: 10 });
  expect(await send()).toMatchObject({ status: 'sent' });
});

test('a refusal that nobody has read is told after the next start, though the transfer has expired by then', async () => {
  await send();
  await rig.control.fault(refusal);
  expect(await send()).toMatchObject({ reason: 'refused' });
  await rig.pass(1000);
  rig.restart();
  listen();
  expect(news).toEqual(['notSent']);
});

test('whoever has payments go on after a restart hears what becomes of each, also of one that the user has given up', async () => {
  await send();
  await rig.control.fault(refusal);
  const refused = await send();
  // Marks the refusal as read. After the restart `resume` still reports both ends as not sent,
  // while the listeners hear only of the second.
  refused.heard?.();
  await swallowPosts();
  await send();
  rig.restart();
  listen();
  const ends: boolean[] = [];
  rig.openTransfers.resume((_, isSent) => ends.push(isSent));
  await rig.pass(1000);
  expect([ends, news]).toEqual([[false, false], ['notSent']]);
});

test("neither the phone's clock nor a missing stream bars the next payment", async () => {
  await send();
  rig.isStreamSilent = true;
  rig.restart();
  await rig.control.fault(refusal);
  expect(await send()).toMatchObject({ reason: 'refused' });
  expect(await send()).toMatchObject({ status: 'sent' });
  await swallowPosts();
  await send();
  await rig.pass(1000);
  await swallowPosts(0);
  expect(await send()).toMatchObject({ status: 'sent' });

  // One without expiry is no older for it.
  await rig.control.postpone({ blocks: 10 });
  const first = send(old);
  await rig.pass(1);
  rig.clockError = 3_600_000;
  expect(await first).toMatchObject({ status: 'sent' });
});

test('one without expiry that was given up bars nobody on a chain that began anew', async () => {
  await swallowPosts();
  await send(old);
  await rig.pass(400);
  await swallowPosts(0);
  // All that was read of the old chain is further on than the new one.
  const [key = ''] = rig.store.keys();
  // Puts the stored position far beyond the new chain. In a template `1e18` prints as all its
  // digits, without an exponent, so the text stays a valid integer.
  const stored = rig.store.getString(key)!.replace(/"block":\d+,"lastLt":"\d+"/, `"block":${1e9},"lastLt":"${1e18}"`);
  rig.store.set(key, stored);
  rig.restart();
  for (const seqno of [0, 1]) {
    expect(await prepare(old)).toMatchObject({ seqno });
    expect(await send(old, { text: 'Another' })).toMatchObject({ status: 'sent' });
  }
});

test('a refusal is not believed before a later block is known', async () => {
  await rig.control.lose(refusal);
  const request = await sign();
  // Without a new block nobody can tell whether the refused transfer was taken, so the outcome is
  // "unknown". When blocks come again, `final` turns to "sent", with no posting beyond the first
  // round.
  rig.isStalled = true;
  const outcome = await post(request);
  rig.isStalled = false;
  expect(outcome.status === 'unknown' && (await rig.run(outcome.final))).toMatchObject({ status: 'sent' });
  expect(await posts()).toBe(refusal.times);

  await rig.control.fault({ ...refusal, body: { error: 'No, thanks' } });
  expect(await send()).toMatchObject({ status: 'notSent', reason: 'refused', refusal: 'No, thanks' });
  expect(records()).toHaveLength(1);
});

test('a transfer that was dropped, or could not be stored, is posted no more and reports nothing', async () => {
  await swallowPosts();
  const screen = new AbortController();
  void rig.openTransfers.post({ ...(await sign()), dismissed: screen.signal });
  rig.openTransfers.drop(me.wallet.address);
  screen.abort();
  await posts();
  await rig.pass(400);
  expect([await posts(), news, rig.store.keys(), records()]).toEqual([0, [], [], []]);

  // The record is stored before anything is posted. A failing write therefore rejects the payment
  // with no request made, and leaves nothing behind that would bar the next one.
  vi.spyOn(rig.store, 'set').mockImplementationOnce(() => {
    throw new Error('The device is full');
  });
  await expect(send()).rejects.toThrow('full');
  expect(await posts()).toBe(0);
  expect(await prepare()).toMatchObject({ seqno: 0 });
});

test('a wallet that is removed while its refused transfer is looked for leaves nothing behind', async () => {
  const request = await sign();
  await rig.control.fault(refusal);
  const read = rig.client.getAccountLite.bind(rig.client);
  let looks = 0;
  vi.spyOn(rig.client, 'getAccountLite').mockImplementation(async (...at) => {
    const answer = await read(...at);
    // The second one finds a later block.
    if (++looks === 2) rig.openTransfers.drop(me.wallet.address);
    return answer;
  });
  const heard = vi.fn();
  void rig.openTransfers.post(request).then(heard);
  await rig.pass(60);
  expect([looks, heard.mock.calls, rig.store.keys()]).toEqual([2, [], []]);
});

test.each<[string, () => unknown]>([
  ['without the stream', () => rig.restart()],
  ['when the stream fell silent long ago', () => rig.control.blocks({ count: 1100 })],
  ['when the stream names the same time', () => Object.assign(rig, { isStreamSilent: false, streamLead: 7200 })],
])("%s, a server's wrong clock ends no payment that can still land", async (_, begin) => {
  // Set before `begin`, because the last row switches the stream on again, with the same two hours
  // of error as the servers.
  rig.isStreamSilent = true;
  await begin();
  listen();
  await swallowPosts();
  const request = await sign();
  rig.wrongClocks = { share: 1, seconds: 7200, blocks: 0 };
  const outcome = post(request);
  // The chain is as fast as the real one: two and a half blocks a second.
  for (let second = 0; second < 270; second++) {
    await rig.control.blocks({ count: 1 });
    // An extra block every other second. The loop itself thus adds 1.5 a second, 405 in all, and
    // `pass` brings the rest.
    if (second % 2) await rig.control.blocks({ count: 1 });
    await rig.pass(1);
  }
  rig.wrongClocks = { share: 0, seconds: 0, blocks: 0 };
  expect(await outcome).toMatchObject({ status: 'unknown' });
  expect(news).toEqual([]);
});

test.each([
  ['names', 1],
  ['named long ago', 30],
])('a payment is open for as long as the chain stands still, whatever time the stream %s', async (_, age) => {
  await send();
  rig.streamLead = 3600;
  await rig.pass(1);
  rig.isStreamSilent = true;
  await rig.pass(age);
  await swallowPosts();
  const request = await sign();
  // The transfer may still be taken by the next block, however much time goes by. Only when blocks
  // come again, past its expiry, may it be called not sent.
  rig.isStalled = true;
  void post(request);
  await rig.pass(400);
  expect(news).toEqual([]);
  rig.isStalled = false;
  await rig.pass(10);
  expect(news).toEqual(['notSent']);
});

test('no block that the chain lacks is taken for the one at which a new wallet signs', async () => {
  // Half of the answers name a block a million too far and a time two hours back. Several rounds
  // are made, as each may meet other answers.
  rig.wrongClocks = { share: 0.5, seconds: -7200, blocks: 1_000_000 };
  for (let i = 0; i < 5; i++) expect((await prepare()).block).toBeLessThanOrEqual(rig.chain.newest.seqno);
});
