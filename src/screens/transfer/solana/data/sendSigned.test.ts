/*
 * Checks what a payment is called, and that it is paid once at most, when nodes refuse, fall
 * silent, lie or lose answers. Tests hook into `rig.beforeCall`, which runs before each call to a
 * node, and spoil the answer, let the chain move on or put the transaction on the chain
 * themselves. An outcome is "sent", "failed" or "unknown", and the last carries a promise,
 * `final`, for the end that is found later. The outcome is then held against the balance on the
 * chain, which tells whether money really moved. Chain and store are shared by all tests, so each
 * one pays between new persons and undoes what outlasts it.
 */
import { createNoopSigner, getBase64EncodedWireTransaction, getTransactionDecoder } from '@solana/kit';
import { getAdvanceNonceAccountInstruction } from '@solana-program/system';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { openSolanaRig, orderOf, PROVIDER, PUBLIC, SOL, type SolanaRig } from '@/testing/solanaRig';
import { fromBase64 } from '@/ton/bytes';
import { HttpError } from '@/ton/client/http';
import { type Payer, signedBy, solTransfer, unsignedTransaction } from '../../../../../localnet/solana/payers';
import type { SolanaTransferNews } from './createOpenSolanaTransfers';
import { type InstructionsTransfer, paramsToTransfer } from './paramsToTransfer';
import { type Posted, type ShownOrder, signAndSendSolanaOrder, signAndSendSolanaTransaction } from './signAndSend';
import { solanaErrorText } from './solanaErrors';

let rig: SolanaRig;
beforeAll(async () => {
  rig = await openSolanaRig();
});
afterEach(() => rig.calm());
afterAll(() => rig.close());

/**
 * Puts the signed bytes on the chain directly, past both nodes. This is how a test lets a payment
 * land although the node has denied it or given no answer.
 */
const arrive = (wire: string) => rig.chain.execute(getTransactionDecoder().decode(fromBase64(wire)));
const pay = (from: Payer, order: ShownOrder) => rig.run(signAndSendSolanaOrder(order, rig.signer(from)));

/**
 * What befalls one hand-in. A `late` one is taken, and reaches the chain 40 seconds later. A `doubled` one is handed in twice
 * by the platform, and only the second answer comes. A `denied` one is passed on by a gateway that says it is too busy.
 */
type Mishap =
  'fine' | 'busy' | 'denied' | 'down' | 'lost' | 'garbled' | 'rejected' | 'forgotten' | 'late' | 'aged' | 'doubled';

/** The last mishap goes on. */
function stage(mishaps: Mishap[]): string[] {
  // Collects the bytes of each hand-in, to whichever node it goes. Callers read it to see how many
  // there were and whether they were the same.
  const sent: string[] = [];
  rig.beforeCall = async (path, method, [wire]) => {
    if (method !== 'sendTransaction') return;
    // `push` returns the new length, so less 1 it is the index of this hand-in. With `['denied',
    // 'busy']` the first is denied, the second busy, and the third finds nothing at index 2 and
    // takes the last, busy.
    const mishap = mishaps[sent.push(wire!) - 1] ?? mishaps.at(-1);
    // The transaction is on the chain before the node says 429, so here "too busy" is no proof
    // that nothing was sent.
    if (mishap === 'denied') arrive(wire!);
    if (mishap === 'busy' || mishap === 'denied') await rig.control.fault({ path, status: 429 });
    if (mishap === 'down') await rig.control.fault({ path, status: 503 });
    // `lose` lets the call through and spoils the answer only. That is why `['lost', 'down']` ends
    // as sent although no later hand-in gets anywhere.
    if (mishap === 'lost') await rig.control.lose({ path });
    if (mishap === 'garbled') await rig.control.lose({ path, status: 200 });
    if (mishap === 'rejected') await rig.control.lose({ path, status: 400 });
    if (mishap === 'doubled') await rig.control.repeat({ path });
    // A block hash is good for 150 blocks, so the transaction is too old by the time the node
    // reads it.
    if (mishap === 'aged') rig.chain.passSlots(150);
    // Not awaited: the node says "taken" at once, below, and the landing follows while the sender
    // is already looking for it.
    if (mishap === 'late') void rig.clock.wait(40_000).then(() => arrive(wire!));
    if (mishap === 'late' || mishap === 'forgotten') {
      await rig.control.fault({ path, status: 200, body: { result: 'taken' } });
    }
  };
  return sent;
}

const expired = 'Transaction expired, please try again';
const crowded = 'We are experiencing high demand, please try again later or contact support';
/**
 * Sending 3 SOL costs 3.000005 with the fee for one signature. The payer has 2, which leaves
 * 1.000005 missing.
 */
const short = 'Insufficient SOL funds, need 1.000005 SOL more';

// The words before the colon say how sure the sender was. A node that is busy has taken nothing,
// so `['busy']` is known at once as not sent, while `['down']` may have been taken and stays
// unknown until the block hash expires. "Sent in vain" means that the transaction is on the chain
// but failed there.
test.each<[Mishap[], string, { overspends?: boolean }?]>([
  [['fine'], 'sent'],
  [[...Array<Mishap>(5).fill('busy'), 'fine'], 'sent'],
  [['busy'], `not sent: ${crowded}`],
  [['denied', 'busy'], 'sent'],
  [['aged'], `not sent: ${expired}`],
  [['doubled'], 'sent'],
  [['lost', 'down'], 'sent'],
  [['garbled', 'down'], 'sent'],
  [['rejected', 'busy'], 'sent'],
  [['forgotten', 'down', 'fine'], 'sent'],
  [['forgotten'], `unknown, then ${expired}`],
  [['down'], `unknown, then ${expired}`],
  [['late', 'forgotten'], 'unknown, then sent'],
  [['fine'], `sent in vain: ${short}`, { overspends: true }],
  [['doubled'], `sent in vain: ${short}`, { overspends: true }],
])('%j: %s', async (mishaps, report, { overspends = false } = {}) => {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  const sent = stage(mishaps);
  // Nodes normally try a transaction before they take it and would refuse one that overspends.
  // Without that check it gets onto the chain and fails there.
  rig.chain.skipsPreflight = overspends;
  const news: SolanaTransferNews[] = [];
  rig.transfers.listen((one) => news.push(one));

  const { signature, outcome } = await pay(me, orderOf(you.address, overspends ? 3n * SOL : SOL));
  // An unknown outcome is followed to its end, so that the checks below hold for both kinds.
  const final = outcome.status === 'unknown' ? await rig.run(outcome.final) : outcome;
  const text = final.status === 'failed' ? solanaErrorText(final.error) : final.status;
  // A row exists only for a payment that may have left the device. This separates a refusal from a
  // failure on the chain, as both have the status "failed".
  const isOut = rig.recordsOf(me).length > 0;
  const how = outcome.status === 'unknown' ? 'unknown, then ' : final.status === 'sent' ? '' : 'not sent: ';
  // For the overspending payment the outcome is known at once and failed, so `how` is "not sent:
  // ". As it has a row, that becomes "sent in vain: ".
  expect(`${how === 'not sent: ' && isOut ? 'sent in vain: ' : how}${text}`).toBe(report);

  // Every repeat must carry the same bytes. The chain takes a signature once, so the same
  // transaction can go out many times and pay once, whereas one signed anew could pay twice.
  expect(new Set(sent).size).toBe(1);
  // Whatever is still on its way arrives now.
  if (isOut) arrive(sent[0]!);
  // Holds even after the late arrival above: what was called failed must not pay any more, and
  // what was called sent has paid 1 SOL, not 2.
  expect(rig.chain.balance(you.address)).toBe(final.status === 'sent' ? SOL : 0n);
  // A row has no word of its own for a failure: expired and overspent payments both show
  // "timed-out".
  const status = final.status === 'sent' ? 'sent' : 'timed-out';
  expect(rig.recordsOf(me)).toMatchObject(isOut ? [{ id: signature, status }] : []);
  // What the screen can't tell is kept until it is read.
  const isNews = outcome.status === 'unknown' || (isOut && final.status === 'failed');
  expect(news.map((one) => one.outcome)).toEqual(isNews ? [final] : []);
  rig.listAll();
  // Once listed, a payment leaves the store unless its news is unread. The unread one goes with
  // `heard`, just below.
  expect(rig.store.keys()).toHaveLength(isNews ? 1 : 0);
  for (const one of news) one.heard();
  expect(rig.store.keys()).toEqual([]);
});

/**
 * The HTTP status is 200 as the error is in the JSON-RPC body, so the sender has to judge by the
 * code.
 */
const said = (code: number, message = 'As the node says it') => ({
  status: 200,
  body: { jsonrpc: '2.0', id: 1, error: { code, message } },
});

// The two words are the outcome when only the provider answers like this, and when both nodes do.
// One healthy node is always enough to pay. The code -32600 is in two groups: with status 200 it
// is a refusal of the transaction, with 403 the provider's own trouble.
test.each([
  [
    'a refusal that any node would give',
    'sent',
    'failed',
    [-32002, -32003, -32006, -32600, -32602, -32700].map((code) => said(code)),
  ],
  [
    "the provider's own trouble",
    'sent',
    'failed',
    [...[-32005, -32016, -32429, -32601].map((code) => said(code)), { ...said(-32600), status: 403 }, { status: 429 }],
  ],
  [
    'no proof that nothing was sent',
    'sent',
    'unknown',
    [...[-32603, -32000, -32004, 0].map((code) => said(code)), ...[400, 401, 403, 500].map((status) => ({ status }))],
  ],
] as const)('%s: %s, and %s where both nodes say so', async (_, byProvider, byBoth, answers) => {
  for (const answer of answers) {
    for (const [paths, status] of [
      [[PROVIDER], byProvider],
      [[PROVIDER, PUBLIC], byBoth],
    ] as const) {
      const [me, you] = [rig.person(2n * SOL), rig.person()];
      // Only the hand-in is spoiled. Questions about the payment still get true answers, so the
      // outcome depends on how this one answer is read.
      for (const path of paths) await rig.control.fault({ path: `${path}sendTransaction`, times: 1e6, ...answer });
      const { outcome } = await pay(me, orderOf(you.address, SOL));
      const result = [outcome.status, rig.chain.balance(you.address)];
      expect(result, JSON.stringify(answer)).toEqual([status, status === 'sent' ? SOL : 0n]);
      await rig.calm();
      // An unknown payment is still being followed. It is brought to its end here, with the faults
      // gone, so that it doesn't run on into the next round.
      if (outcome.status === 'unknown') await rig.run(outcome.final);
    }
  }
});

test("a payment that a gateway calls an internal error lands, and the other node's refusal changes nothing", async () => {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  rig.beforeCall = async (path, method, [wire]) => {
    if (method !== 'sendTransaction') return;
    // The internal error proves nothing, and the transaction lands 1.2 seconds later. If the other
    // node's refusal settled the matter, the user would read "failed" and pay again.
    await rig.control.fault({ path, ...said(path === PROVIDER ? -32603 : -32002, 'Internal error') });
    if (path === PROVIDER) void rig.clock.wait(1200).then(() => arrive(wire!));
  };
  expect((await pay(me, orderOf(you.address, SOL))).outcome).toEqual({ status: 'sent' });
  expect([rig.chain.balance(you.address), rig.recordsOf(me)]).toMatchObject([SOL, [{ status: 'sent' }]]);
});

test('a provider that falls silent when it gets the payment delays it by one time-out', async () => {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  let silentSince = 0;
  let slot = 0;
  rig.beforeCall = async (path, method) => {
    if (path === PUBLIC && method === 'sendTransaction') slot ||= rig.chain.slot;
    // The provider answers normally until it gets the payment. From then on each of its calls
    // takes 15 seconds and fails.
    if (path !== PROVIDER || !(silentSince || method === 'sendTransaction')) return;
    silentSince ||= rig.chain.slot;
    await rig.clock.wait(15_000);
    await rig.control.fault({ path: path + method, status: 504 });
  };
  const { outcome } = await pay(me, orderOf(you.address, SOL));
  expect([outcome.status, rig.chain.balance(you.address)]).toEqual(['sent', SOL]);
  // At 0.4 seconds a slot, one time-out of 15 seconds is about 38 slots and two are 75. Fewer than
  // 45 therefore means that the public node got the payment after a single wait.
  expect(slot - silentSince).toBeLessThan(45);
});

test.each(['getAccountInfo', 'sendTransaction'])(
  'while the provider is silent, from %s on, a payment is called sent as soon as the other node shows it',
  async (first) => {
    const [me, you] = [rig.person(2n * SOL), rig.person()];
    let isSilent = false;
    let slot = 0;
    rig.beforeCall = async (path, method) => {
      if (path === PUBLIC && method === 'sendTransaction') slot ||= rig.chain.slot;
      // Stays true once set, so the silence starts with the first call of that method and covers
      // the provider's later calls of any kind.
      isSilent ||= method === first;
      if (path === PUBLIC || !isSilent) return;
      await rig.clock.wait(15_000);
      throw new HttpError('No answer in time');
    };
    expect((await pay(me, orderOf(you.address, SOL))).outcome).toEqual({ status: 'sent' });
    // Counted from the first hand-in to the public node. Ten slots are about 4 seconds, so the
    // outcome can't have waited for a provider that needs 15.
    expect(rig.chain.slot - slot).toBeLessThan(10);
  },
);

/** False for an outcome that was known at once. */
async function lateOutcome(posting: Promise<Posted>) {
  const { outcome } = await rig.run(posting);
  // A payment that is settled too early gives false, so a test that expects "sent" or "failed"
  // here also requires that the sender first admitted not knowing.
  return outcome.status === 'unknown' && (await rig.run(outcome.final)).status;
}

test('a transaction that lands between two questions is not called expired', async () => {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  const sent = stage(['down']);
  // Kept and called from the new hook, or the hand-ins would no longer be down and the payment
  // could land in the ordinary way.
  const { beforeCall } = rig;
  rig.beforeCall = (path, method, params) => {
    if (method !== 'isBlockhashValid') return beforeCall?.(path, method, params);
    // The payment lands and its block hash expires just before the node answers about the hash. A
    // look for the payment made earlier found nothing, so the sender must look once more after
    // hearing that the hash is over.
    arrive(sent[0]!);
    rig.chain.passSlots(150);
  };
  expect((await pay(me, orderOf(you.address, SOL))).outcome).toEqual({ status: 'sent' });
});

test.each([
  ['provider', PUBLIC],
  ['public', PROVIDER],
] as const)('while the other node is silent, the %s one that is behind ends nothing', async (node, silent) => {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  const sent = stage(['late', 'down']);
  const { beforeCall } = rig;
  rig.beforeCall = async (path, method, params) => {
    await beforeCall?.(path, method, params);
    // Runs after the staged hook, which has counted this hand-in by now. The lag and the silence
    // therefore set in with the first hand-in and are not set up again.
    if (method !== 'sendTransaction' || sent.length > 1) return;
    // The node that still answers is 100 slots behind, so it doesn't show the payment for a while
    // after it has landed. Its "not found" must not be taken for the end.
    await rig.control.solanaLag({ node, slots: 100 });
    await rig.control.fault({ path: silent, status: 500, times: 1e6 });
  };
  expect(await lateOutcome(signAndSendSolanaOrder(orderOf(you.address, SOL), rig.signer(me)))).toBe('sent');
  // Undone by hand, as the next tests use the same nodes.
  await rig.control.solanaLag({ node, slots: 0 });
});

test('a node that calls a new block hash expired ends nothing', async () => {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  stage(['late']);
  // The hash is new and the slot only 10 ahead, so it can't have expired, whatever the node says.
  // The payment lands 40 seconds later, about 100 slots, and would have been called failed by then
  // if this answer counted.
  const body = { result: { context: { slot: rig.chain.slot + 10 }, value: false } };
  await rig.control.fault({ path: `${PUBLIC}isBlockhashValid`, status: 200, body, times: 1e6 });
  expect(await lateOutcome(signAndSendSolanaOrder(orderOf(you.address, SOL), rig.signer(me)))).toBe('sent');
});

test.each<[string, { isElsewhere?: boolean; answer: object }]>([
  ['takes payments and passes nothing on', { answer: { result: 'taken' } }],
  ['answers for another network', { isElsewhere: true, answer: { result: 'taken' } }],
  ['refuses what it passes on', { answer: said(-32002).body }],
])('a provider that %s stops no payment, nor has it paid twice', async (_, { isElsewhere, answer }) => {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  const context = { slot: rig.chain.slot + 50_000_000 };
  // Together these answers look like a clear end: the hash is over, the payment was never seen,
  // and the slot is far ahead. They come from one node, and the other one shows the payment.
  const answers = { isBlockhashValid: { context, value: false }, getSignatureStatuses: { context, value: [null] } };
  for (const [method, result] of Object.entries(isElsewhere ? answers : {})) {
    await rig.control.fault({ path: PROVIDER + method, status: 200, body: { result }, times: 1e6 });
  }
  await rig.control.fault({ path: `${PROVIDER}sendTransaction`, status: 200, body: answer, times: 1e6 });
  expect((await pay(me, orderOf(you.address, SOL))).outcome).toEqual({ status: 'sent' });
  // Exactly 1 SOL: going on to the other node has not paid a second time.
  expect(rig.chain.balance(you.address)).toBe(SOL);
});

test.each(['shows it already', 'takes it without an answer'])(
  'a payment that the provider refuses and passes on is no failure when the other node %s',
  async (how) => {
    const [me, you] = [rig.person(2n * SOL), rig.person()];
    rig.beforeCall = async (path, method, [wire]) => {
      if (method !== 'sendTransaction') return;
      if (path === PROVIDER) await rig.control.fault({ path, ...said(-32002) });
      // In the first case the payment is on the chain before the provider's refusal comes back, so
      // the other node can show it. In the second it lands only through the public node, whose
      // answer is lost.
      if (how === 'shows it already') arrive(wire!);
      else if (path === PUBLIC) await rig.control.lose({ path });
    };
    expect((await pay(me, orderOf(you.address, SOL))).outcome).toEqual({ status: 'sent' });
    expect(rig.chain.balance(you.address)).toBe(SOL);
  },
);

test('a payment that the provider refuses and passes on is no failure while the other node is down', async () => {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  await rig.control.fault({ path: PUBLIC, status: 503, times: 1e6 });
  rig.beforeCall = async (path, method, [wire]) => {
    if (method !== 'sendTransaction' || path === PUBLIC) return;
    arrive(wire!);
    await rig.control.fault({ path: path + method, ...said(-32002) });
  };
  // The public node can't contradict the refusal here. The provider itself still shows the payment
  // when asked for its status, and that outweighs what it said to the hand-in.
  expect((await pay(me, orderOf(you.address, SOL))).outcome).toEqual({ status: 'sent' });
});

test("a node that once answers with another payment's end calls nothing sent", async () => {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  stage(['forgotten']);
  // A finished status for a payment that never reached the chain. One such answer is not enough
  // for "sent", and since later ones don't bear it out, the payment ends as failed.
  const value = [{ slot: 1, err: null, confirmationStatus: 'finalized' }];
  const body = { result: { context: { slot: rig.chain.slot }, value } };
  await rig.control.fault({ path: `${PROVIDER}getSignatureStatuses`, status: 200, body });
  expect(await lateOutcome(signAndSendSolanaOrder(orderOf(you.address, SOL), rig.signer(me)))).toBe('failed');
  await rig.pass(60);
});

test("a refusal isn't kept back by a silent public node", async () => {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  let refusedAt = 0;
  rig.beforeCall = async (path, method) => {
    // The public node delays each answer by 15 seconds. The provider refuses at once, because 3
    // SOL are asked of a payer who has 2.
    if (path === PUBLIC) await rig.clock.wait(15_000);
    else if (method === 'sendTransaction') refusedAt = rig.chain.slot;
  };
  expect((await pay(me, orderOf(you.address, 3n * SOL))).outcome.status).toBe('failed');
  // 15 slots are about 6 seconds, well below one wait for the public node.
  expect(rig.chain.slot - refusedAt).toBeLessThan(15);
});

test.each(['refuses', 'takes'])(
  'while a provider names a block hash that is long over, and %s what is signed with it, the second try is paid',
  async (way) => {
    const [me, you] = [rig.person(2n * SOL), rig.person()];
    const { blockhash, slot } = rig.chain;
    rig.chain.passSlots(400);
    // Hash and slot belong together, so the answer is consistent in itself and merely 400 slots
    // old. Only a comparison with something else shows that it is stale.
    const body = { result: { context: { slot }, value: { blockhash, lastValidBlockHeight: 0 } } };
    await rig.control.fault({ path: `${PROVIDER}getLatestBlockhash`, status: 200, body, times: 1e6 });
    // A count of 0 sets no fault, so the hand-in is judged in earnest and refused for its old
    // hash.
    const taken = { status: 200, body: { result: 'taken' }, times: way === 'takes' ? 1e6 : 0 };
    await rig.control.fault({ path: `${PROVIDER}sendTransaction`, ...taken });
    const tryOnce = async () => (await pay(me, orderOf(you.address, SOL))).outcome.status;
    // The provider keeps naming the old hash during the second try as well, so that one can only
    // succeed with a hash from the other node.
    expect([await tryOnce(), await tryOnce()]).toEqual(['failed', 'sent']);
    expect(rig.chain.balance(you.address)).toBe(SOL);
    await rig.pass(60);
  },
);

test('the same bytes for a second confirmation are no second payment', async () => {
  const [me, you] = [rig.person(3n * SOL), rig.person()];
  // A node may give the same block hash for a while.
  const { blockhash } = rig.chain;
  const lastValidBlockHeight = 0;
  const body = { result: { context: { slot: rig.chain.slot }, value: { blockhash, lastValidBlockHeight } } };
  await rig.control.fault({ path: `${PROVIDER}getLatestBlockhash`, status: 200, body, times: 2 });
  expect((await pay(me, orderOf(you.address, SOL))).outcome).toEqual({ status: 'sent' });
  // Same payer, order and block hash make the same message, and an Ed25519 signature of the same
  // message is the same again. The chain knows it already, so the second confirmation gets an
  // error instead of a second "sent".
  expect((await pay(me, orderOf(you.address, SOL))).outcome).toMatchObject({
    error: { message: 'This transaction has already been processed' },
  });
  expect(rig.chain.balance(you.address)).toBe(SOL);
});

/** A shop has signed it, so it keeps its block hash or its nonce. */
async function billFrom(shop: Payer, lifetime: string, instructions: Parameters<typeof unsignedTransaction>[2]) {
  // The shop is the first to sign, and its signature covers the whole message. The wallet can add
  // its own but not replace the block hash or the nonce.
  const transaction = getBase64EncodedWireTransaction(
    signedBy(shop, unsignedTransaction(shop.address, lifetime, instructions)),
  );
  return (await paramsToTransfer({ type: 'transaction', transaction })) as InstructionsTransfer;
}

function billThatLasts(me: Payer, shop: Payer) {
  const nonceAccount = rig.chain.openNonce(shop);
  // The instruction needs a signer only to name the shop as authority. The real signature is made
  // in `billFrom`.
  const advance = getAdvanceNonceAccountInstruction({ nonceAccount, nonceAuthority: createNoopSigner(shop.address) });
  // Advancing the nonce has to be the first instruction, as that is how Solana tells a durable
  // transaction from one with a block hash.
  const bill = [advance, solTransfer(me.address, shop.address, SOL)];
  return billFrom(shop, rig.chain.nonceOf(nonceAccount)!, bill);
}

// A nonce doesn't run out with time as a block hash does, so the end can't be read from the age of
// the transaction. One that lands after 40 seconds must still be found, and one that never lands
// must still come to an end.
test.each([
  ['late', 'sent'],
  ['forgotten', 'failed'],
] as const)("a shop's transaction on a durable nonce that is %s has %s", async (mishap, status) => {
  const [me, shop] = [rig.person(2n * SOL), rig.person(SOL)];
  const request = await billThatLasts(me, shop);
  stage([mishap, 'forgotten']);
  expect(await lateOutcome(signAndSendSolanaTransaction(request, rig.signer(me)))).toBe(status);
  // Exactly 1 SOL is left after paying 1 of 2, so the wallet has paid no fee for the shop's
  // transaction.
  expect(rig.chain.balance(me.address)).toBe(status === 'sent' ? SOL : 2n * SOL);
});

test("a shop's transaction on a durable nonce is not paid by itself when the app opens again", async () => {
  const [me, shop] = [rig.person(2n * SOL), rig.person(SOL)];
  const request = await billThatLasts(me, shop);
  const sent = stage(['forgotten']);
  void signAndSendSolanaTransaction(request, rig.signer(me));
  // Stops as soon as the first hand-in is out, so that the process ends with the payment open.
  while (sent.length === 0) await rig.pass(0.1);
  rig.app.end();
  await rig.calm();
  rig.restart();
  const news: SolanaTransferNews[] = [];
  rig.transfers.listen((one) => news.push(one));
  await rig.pass(120);
  // The nodes work again, so handing the transaction in after the restart would have paid it. The
  // untouched 2 SOL show that this didn't happen, and the user is told that it failed.
  expect([rig.chain.balance(me.address), news.at(-1)?.outcome.status]).toEqual([2n * SOL, 'failed']);
  for (const one of news) one.heard();
});

test("a shop's transaction that no node takes for valid any more is not sent", async () => {
  const [me, shop] = [rig.person(2n * SOL), rig.person(SOL)];
  const request = await billFrom(shop, rig.chain.blockhash, [solTransfer(me.address, shop.address, SOL)]);
  rig.chain.passSlots(150);
  // The promise rejects instead of giving a "failed" outcome, as the transaction is turned down
  // before any hand-in. The shop's hash can't be renewed by the wallet, so there is no second try
  // with another one.
  await expect(rig.run(signAndSendSolanaTransaction(request, rig.signer(me)))).rejects.toThrow(expired);
  expect(rig.calls.filter((call) => call.endsWith('sendTransaction'))).toEqual([]);
});
