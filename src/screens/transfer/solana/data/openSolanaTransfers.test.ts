/*
 * Checks that a Solana payment survives the end of the process, a full device and a closed screen,
 * on a local chain with two nodes whose answers can be spoiled. A test starts a payment, lets time
 * pass in the rig, ends the process through `reopen` and compares three things: the rows of the
 * wallet, the balance on the chain and the news told to the listener. One rig serves the whole
 * file, so the store is emptied before each test and the faults are lifted after it. What `news`
 * holds is what was told since the latest start.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { loadKit } from '@/solana/loadKit';
import { mainnet } from '@/testing/paymentRig';
import { openSolanaRig, orderOf, PROVIDER, PUBLIC, SOL, type SolanaRig } from '@/testing/solanaRig';
import type { Payer } from '../../../../../localnet/solana/payers';
import type { SolanaTransferNews } from './createOpenSolanaTransfers';
import { type Signer, signAndSendSolanaOrder } from './signAndSend';

let rig: SolanaRig;
let news: SolanaTransferNews[];
beforeAll(async () => {
  rig = await openSolanaRig();
  // That takes real time.
  await loadKit();
});
beforeEach(() => {
  // The store goes first: a restart takes up whatever is still stored, so a payment of the test
  // before would come back as news here.
  rig.store.clearAll();
  reopen();
});
afterEach(() => rig.calm());
afterAll(() => rig.close());

/**
 * Gives a promise that moves on only as the rig's time does. Tests that want the outcome hand it
 * to `rig.run`; those that end the process midway drop it with `void` and use `rig.pass`.
 */
const pay = (from: Payer, to: Payer, screen?: Partial<Signer>) =>
  signAndSendSolanaOrder(orderOf(to.address, SOL, { comment: 'Rent' }), { ...rig.signer(from), ...screen });

/** The process ends, and the user opens the app again. */
function reopen(): void {
  rig.restart();
  // Emptied before listening, since unread news is told again as soon as somebody listens.
  news = [];
  rig.transfers.listen((one) => news.push(one));
}

/** Nodes take what is sent, and forget it. */
async function forget(): Promise<void> {
  // The answer looks like success, so the sender can't tell that nothing reaches the chain. The
  // huge count keeps this up, for repeated hand-ins too, until `calm`.
  const answer = { status: 200, body: { result: 'taken' }, times: 1e6 };
  for (const path of [PROVIDER, PUBLIC]) await rig.control.fault({ path: `${path}sendTransaction`, ...answer });
}

test('what is out when the process ends bars the next payment, and is sent on', async () => {
  const [me, you] = [rig.person(3n * SOL), rig.person()];
  await forget();
  void pay(me, you);
  await rig.pass(5);
  reopen();
  expect(rig.recordsOf(me)).toMatchObject([{ status: 'pending', tx: { amount: SOL, comment: 'Rent' } }]);
  // The address counts as paid while the payment is still pending, not only once it has landed.
  expect(rig.paid).toEqual([you.address]);
  await expect(rig.transfers.prepareSigning(me.address, mainnet)).rejects.toThrow('earlierOpen');
  // The bar holds for one network: an open payment on mainnet doesn't stop the same address on
  // testnet.
  await rig.transfers.prepareSigning(me.address, { isTestnet: true });

  await rig.calm();
  await rig.pass(5);
  // Nobody has paid again here, so the money can only come from the stored transaction being
  // handed in once more after the restart.
  expect(rig.chain.balance(you.address)).toBe(SOL);
  expect(news).toMatchObject([{ outcome: { status: 'sent' }, payment: { tx: { comment: 'Rent' } } }]);
  expect(rig.recordsOf(me)).toMatchObject([{ status: 'sent' }]);
});

test('what has landed has its row after a restart, unless the device is full', async () => {
  const [me, you] = [rig.person(9n * SOL), rig.person()];
  expect((await rig.run(pay(me, you))).outcome.status).toBe('sent');
  reopen();
  expect(rig.recordsOf(me)).toMatchObject([{ status: 'sent', isPast: true }]);

  const { store } = rig;
  // Bound before the spy replaces it, or the mock would call itself.
  const set = store.set.bind(store);
  const full = vi.spyOn(store, 'set').mockImplementation((key, value) => {
    // Only one key fits. With the first payment stored, writing that key again works, while a key
    // for the second one throws.
    if (store.keys().some((other) => other !== key)) throw new Error('The device is full');
    set(key, value);
  });
  expect((await rig.run(pay(me, you))).outcome.status).toBe('sent');
  full.mockRestore();
  reopen();
  // One row and not two: the second payment went through although it couldn't be stored, and
  // nothing is told about it.
  expect([rig.recordsOf(me).length, news]).toEqual([1, []]);

  // What was stored as it went out is looked for again where nothing more can be written.
  rig.listAll();
  // The first write succeeds and later ones throw, so the store keeps the payment as going out and
  // never learns its end. After the restart the chain has to supply it.
  const stuck = vi
    .spyOn(store, 'set')
    .mockImplementationOnce(set)
    .mockImplementation(() => {
      throw new Error('The device is full');
    });
  expect((await rig.run(pay(me, you))).outcome.status).toBe('sent');
  stuck.mockRestore();
  reopen();
  await rig.pass(5);
  expect(rig.recordsOf(me)).toMatchObject([{ status: 'sent' }]);
});

test.each([
  ['no node', 'unclear'],
  ['only a node that is silent at first', 'sent'],
])('days after a payment that landed as the process ended, %s remembers it: "%s"', async (witness, word) => {
  const [me, you] = [rig.person(3n * SOL), rig.person()];
  void pay(me, you);
  // Small steps, so that the process ends right after the landing, before the end of the payment
  // has been stored.
  while (rig.chain.balance(you.address) === 0n) await rig.pass(0.1);
  rig.app.end();

  rig.chain.passSlots(500_000);
  // The payment is some 500,000 slots old and a node with this limit knows the last 400,000, so it
  // has forgotten it. A first slot of 0 means that nothing is forgotten.
  const firstSlot = rig.chain.slot - 400_000;
  await rig.control.solanaHistory({ node: 'provider', firstSlot });
  await rig.control.solanaHistory({ node: 'public', firstSlot: witness === 'no node' ? firstSlot : 0 });
  await rig.control.fault({ path: PUBLIC, status: 503, times: 5 });
  reopen();
  await rig.pass(75);
  expect(news.map(({ outcome }) => outcome.status)).toEqual([word]);
  news[0]!.heard();
  reopen();
  // A payment whose end no node remembers is told as "unclear", and its row then shows
  // "timed-out".
  const status = word === 'sent' ? 'sent' : 'timed-out';
  expect([rig.recordsOf(me), news]).toMatchObject([[{ status, isPast: true }], []]);
  // The rig is shared, so the nodes get their full memory back for the tests that follow.
  for (const node of ['provider', 'public'] as const) await rig.control.solanaHistory({ node, firstSlot: 0 });
});

test('a failure is told after each start until it is read, whatever is paid meanwhile', async () => {
  const [me, you] = [rig.person(3n * SOL), rig.person()];
  await forget();
  expect((await rig.run(pay(me, you))).outcome.status).toBe('unknown');
  await rig.pass(90);
  const failure = { outcome: { status: 'failed', error: { message: 'Transaction expired, please try again' } } };
  expect(news).toMatchObject([failure]);

  await rig.calm();
  reopen();
  expect(news).toMatchObject([failure]);
  await rig.transfers.prepareSigning(me.address, mainnet);
  expect((await rig.run(pay(me, you))).outcome).toEqual({ status: 'sent' });
  reopen();
  expect(news).toMatchObject([failure]);
  // The screens are built again, as after a change of language. The notice still stands above them.
  rig.transfers.resume();
  // Still one: `resume` within the same process doesn't repeat what the listener has already got,
  // whereas a restart does.
  expect(news).toHaveLength(1);

  news[0]!.heard();
  rig.listAll();
  reopen();
  // Both steps are needed for an empty store: the failure goes once it is heard, the sent payment
  // once the list shows it.
  expect([news, rig.store.keys()]).toEqual([[], []]);
});

test("a lost payment whose block hash came with another network's slot bars the wallet for some minutes, not for ever", async () => {
  const [me, you] = [rig.person(3n * SOL), rig.person()];
  const { blockhash, slot } = rig.chain;
  // The hash is real, but its slot is 50 million ahead. Waiting for the chain to pass that slot
  // would take over 200 days at 0.4 seconds each, so the slot alone can't decide when the payment
  // is over.
  const result = { context: { slot: slot + 50_000_000 }, value: { blockhash, lastValidBlockHeight: 0 } };
  await rig.control.fault({ path: `${PROVIDER}getLatestBlockhash`, status: 200, body: { result } });
  await forget();
  expect((await rig.run(pay(me, you))).outcome.status).toBe('unknown');
  await rig.pass(100);
  await rig.calm();
  await rig.pass(800);
  expect(news).toMatchObject([{ outcome: { status: 'failed' } }]);
  await rig.transfers.prepareSigning(me.address, mainnet);
});

test('the next payment waits for one that is on its way, unless the user has closed the screen of that one', async () => {
  const [me, you] = [rig.person(3n * SOL), rig.person()];
  const screen = new AbortController();
  const first = pay(me, you, { dismissed: screen.signal });
  await rig.pass(0.1);
  let isReady = false;
  const ready = rig.transfers.prepareSigning(me.address, mainnet).then(() => {
    isReady = true;
  });
  await rig.pass(0.1);
  expect(isReady).toBe(false);
  screen.abort();
  // Closing the screen turns away whoever asks from now on. The earlier call, `ready`, keeps
  // waiting and is let through once the first payment ends.
  await expect(rig.transfers.prepareSigning(me.address, mainnet)).rejects.toThrow('earlierOpen');
  await rig.run(Promise.all([first, ready]));
  // The user may think that this has cancelled it.
  expect(news).toMatchObject([{ outcome: { status: 'sent' }, isCorrection: true }]);
});

test('a payment that was refused has no row, also when its screen is closed after that', async () => {
  const [me, you] = [rig.person(3n * SOL), rig.person()];
  const body = { error: { code: -32002, message: 'Transaction simulation failed', data: { err: 'AccountNotFound' } } };
  for (const path of [PROVIDER, PUBLIC]) {
    await rig.control.fault({ path: `${path}sendTransaction`, status: 200, body, times: 1e6 });
  }
  const screen = new AbortController();
  const { outcome } = await rig.run(pay(me, you, { dismissed: screen.signal }));
  // Closing the screen hands an open payment over to the news and rows. This one has already
  // ended, so nothing may appear.
  screen.abort();
  expect([outcome.status, rig.recordsOf(me)]).toEqual(['failed', []]);
});

test('a wallet that is removed leaves no transfer and no news behind', async () => {
  const [me, you] = [rig.person(3n * SOL), rig.person()];
  await forget();
  await rig.run(pay(me, you));
  await rig.pass(90);
  void pay(me, you);
  await rig.pass(1);
  // Two payments are stored, the failed one that nobody has read and the one just sent, but only
  // the first has news so far.
  expect([rig.store.keys().length, news.length]).toEqual([2, 1]);
  rig.transfers.drop(me.address);
  expect(rig.recordsOf(me)).toEqual([]);
  reopen();
  // Looked at again after a restart, which would bring back anything that `drop` had left in the
  // store.
  expect([rig.store.keys(), rig.recordsOf(me), news]).toEqual([[], [], []]);
});
