import { createNoopSigner, getBase64EncodedWireTransaction, getTransactionDecoder } from '@solana/kit';
import { getAdvanceNonceAccountInstruction } from '@solana-program/system';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { mainnet } from '@/testing/paymentRig';
import { seededRandom } from '@/testing/seededRandom';
import { openSolanaRig, orderOf, PROVIDER, PUBLIC, SOL, type SolanaRig } from '@/testing/solanaRig';
import { fromBase64 } from '@/ton/bytes';
import { signedBy, solTransfer, unsignedTransaction } from '../../../../../localnet/solana/payers';
import type { SolanaTransferNews } from './createOpenSolanaTransfers';
import { type InstructionsTransfer, paramsToTransfer } from './paramsToTransfer';
import { type Posted, signAndSendSolanaOrder, signAndSendSolanaTransaction } from './signAndSend';
import { solanaErrorText } from './solanaErrors';

let rig: SolanaRig;
beforeAll(async () => {
  rig = await openSolanaRig();
});
afterEach(() => rig.calm());
afterAll(() => rig.close());

/**
 * What befalls one attempt. A `delayed` one gets a 504, and reaches the chain before the third question about it. A `doubled`
 * one is sent twice by the platform, and only the second answer comes.
 */
const mishaps = ['fine', 'busy', 'down', 'lost', 'garbled', 'delayed', 'aged', 'doubled'] as const;
type Mishap = (typeof mishaps)[number];

interface Story {
  /** The last one goes on. */
  attempts: Mishap[];
  /** So many calls after the attempts fail. */
  blindFor?: number;
  /** More than there is, and taken without a simulation. */
  overspends?: boolean;
}

const arrive = (wire: string) => rig.chain.execute(getTransactionDecoder().decode(fromBase64(wire)));

function stage({ attempts, blindFor = 0 }: Story) {
  const sent: string[] = [];
  let delayed: string | undefined;
  let questions = 0;
  rig.beforeCall = async (path, method, [wire]) => {
    if (method === 'getLatestBlockhash') return;
    if (method !== 'sendTransaction') {
      if (++questions === 3 && delayed) arrive(delayed);
      if (questions <= blindFor) await rig.control.fault({ path, status: 500 });
      return;
    }
    const mishap = attempts[sent.push(wire!) - 1] ?? attempts.at(-1);
    if (mishap === 'busy') await rig.control.fault({ path, status: 429 });
    if (mishap === 'down') await rig.control.fault({ path, status: 503 });
    if (mishap === 'lost') await rig.control.lose({ path });
    if (mishap === 'garbled') await rig.control.lose({ path, status: 200 });
    if (mishap === 'doubled') arrive(wire!);
    if (mishap === 'aged') rig.chain.passSlots(150);
    if (mishap === 'delayed') {
      delayed = wire;
      await rig.control.fault({ path, status: 504 });
    }
  };
  return sent;
}

/** Pays, and has the ledger judge what is reported. */
async function play(story: Story) {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  const sent = stage(story);
  rig.chain.skipsPreflight = !!story.overspends;
  const order = orderOf(you.address, story.overspends ? 3n * SOL : SOL);
  const { signature, outcome } = await signAndSendSolanaOrder(order, rig.signer(me));
  const final = outcome.status === 'unknown' ? await outcome.final : outcome;

  expect(new Set(sent).size).toBe(1);
  // Whatever is still on its way arrives now, unless the app knew that nothing was.
  if (outcome.status === 'unknown') arrive(sent[0]!);
  expect(rig.chain.balance(you.address)).toBe(final.status === 'sent' ? SOL : 0n);
  expect(rig.store.keys()).toEqual([]);
  const statuses = { sent: ['pending'], failed: [], unknown: [final.status === 'sent' ? 'sent' : 'timed-out'] };
  expect(rig.recordsOf(me)).toMatchObject(statuses[outcome.status].map((status) => ({ id: signature, status })));
  const text = final.status === 'sent' ? 'sent' : solanaErrorText(final.error).split('\n')[0];
  return [sent.length, outcome.status === 'unknown' ? `unknown, then ${text}` : text];
}

const expired = 'Transaction expired, please try again';
const short = 'Insufficient SOL funds, need 1.000005 SOL more';
const five = (mishap: Mishap) => Array<Mishap>(5).fill(mishap);

test.each<[Story, number, string]>([
  [{ attempts: ['fine'] }, 1, 'sent'],
  [{ attempts: [...five('busy'), 'fine'] }, 6, 'sent'],
  [{ attempts: ['busy'] }, 10, 'We are experiencing high demand, please try again later or contact support'],
  [{ attempts: ['aged'] }, 10, expired],
  [{ attempts: ['doubled'] }, 1, 'sent'],
  [{ attempts: ['lost', 'fine'] }, 2, 'sent'],
  [{ attempts: ['garbled', 'fine'] }, 2, 'sent'],
  [{ attempts: [...five('lost'), 'fine'] }, 6, 'sent'],
  [{ attempts: ['lost'] }, 10, 'sent'],
  [{ attempts: ['lost', 'aged'] }, 10, 'sent'],
  [{ attempts: ['lost', 'busy'], blindFor: 1 }, 10, 'sent'],
  [{ attempts: ['lost'], blindFor: 9 }, 10, 'unknown, then sent'],
  // Long after its block hash has expired, and beyond what a node knows without searching.
  [{ attempts: ['lost', 'aged'], blindFor: 100 }, 10, 'unknown, then sent'],
  [{ attempts: ['delayed', 'busy'] }, 10, 'unknown, then sent'],
  [{ attempts: ['down'] }, 10, `unknown, then ${expired}`],
  [{ attempts: ['down', 'aged'] }, 10, `unknown, then ${expired}`],
  [{ attempts: ['lost', 'busy'], overspends: true }, 10, short],
  [{ attempts: ['lost', 'busy'], overspends: true, blindFor: 2 }, 10, `unknown, then ${short}`],
])('%j: %i attempts, %s', async (story, attempts, report) => {
  expect(await play(story)).toEqual([attempts, report]);
});

test('whatever befalls the attempts, one payment is made at most and the report is true', async () => {
  const random = seededRandom(24);
  const pick = () => mishaps[1 + Math.floor(random() * (mishaps.length - 1))]!;
  for (let round = 0; round < 60; round++) {
    const attempts = Array.from({ length: 1 + Math.floor(random() * 10) }, pick);
    if (random() < 0.3) attempts.push('fine');
    await play({ attempts, blindFor: random() < 0.5 ? Math.floor(random() * 12) : 0 });
  }
}, 60_000);

/** False for an outcome that was known at once. */
async function lateOutcome(posting: Promise<Posted>) {
  const { outcome } = await posting;
  return outcome.status === 'unknown' && (await outcome.final).status;
}

test('a transaction that lands between two questions is not called expired', async () => {
  const [me, you] = [rig.person(2n * SOL), rig.person()];
  const sent = stage({ attempts: ['down'] });
  const { beforeCall } = rig;
  rig.beforeCall = (path, method, params) => {
    if (method !== 'isBlockhashValid') return beforeCall?.(path, method, params);
    arrive(sent[0]!);
    rig.chain.passSlots(150);
  };
  expect(await lateOutcome(signAndSendSolanaOrder(orderOf(you.address, SOL), rig.signer(me)))).toBe('sent');
});

test.each([PROVIDER, PUBLIC])(
  '%s lags behind: its denial of a block hash that the other knows ends nothing',
  async (lagging) => {
    const [me, you] = [rig.person(2n * SOL), rig.person()];
    const sent = stage({ attempts: ['down'] });
    const { beforeCall } = rig;
    let denials = 0;
    rig.beforeCall = async (path, method, params) => {
      if (method !== 'isBlockhashValid' || path !== lagging) return beforeCall?.(path, method, params);
      if (++denials === 2) arrive(sent[0]!);
      await rig.control.fault({ path, status: 200, body: { result: { value: false } } });
    };
    expect(await lateOutcome(signAndSendSolanaOrder(orderOf(you.address, SOL), rig.signer(me)))).toBe('sent');
  },
);

test('the same bytes for a second confirmation are no second payment', async () => {
  const [me, you] = [rig.person(3n * SOL), rig.person()];
  const pay = async () => (await signAndSendSolanaOrder(orderOf(you.address, SOL), rig.signer(me))).outcome;
  expect(await pay()).toEqual({ status: 'sent' });
  expect(await pay()).toMatchObject({ error: { message: 'This transaction has already been processed' } });
});

test.each([
  [60, 'sent'],
  [Infinity, 'failed'],
])("a shop's transaction on a durable nonce that arrives %d slots late has %s", async (lateBy, status) => {
  const [me, shop] = [rig.person(2n * SOL), rig.person(SOL)];
  const nonceAccount = rig.chain.openNonce(shop);
  const advance = getAdvanceNonceAccountInstruction({ nonceAccount, nonceAuthority: createNoopSigner(shop.address) });
  const bill = [advance, solTransfer(me.address, shop.address, SOL)];
  const offered = signedBy(shop, unsignedTransaction(shop.address, rig.chain.nonceOf(nonceAccount)!, bill));
  const transaction = getBase64EncodedWireTransaction(offered);
  const request = (await paramsToTransfer({ type: 'transaction', transaction })) as InstructionsTransfer;

  const sent = stage({ attempts: ['down'] });
  const { beforeCall } = rig;
  let lastAttempt = 0;
  rig.beforeCall = (path, method, params) => {
    if (method === 'sendTransaction') lastAttempt = rig.chain.slot;
    else if (rig.chain.slot >= lastAttempt + lateBy) arrive(sent[0]!);
    return beforeCall?.(path, method, params);
  };
  expect(await lateOutcome(signAndSendSolanaTransaction(request, rig.signer(me)))).toBe(status);
  expect(rig.chain.balance(me.address)).toBe(status === 'sent' ? SOL : 2n * SOL);
});

/** A payment that has landed, and whose process hangs at a call of this method without having heard of it. */
async function payUnheard(stopsAt: string) {
  const [me, you] = [rig.person(3n * SOL), rig.person()];
  const { promise: isStuck, resolve: stuck } = Promise.withResolvers<void>();
  let attempts = 0;
  rig.beforeCall = async (path, method) => {
    if (method === 'getLatestBlockhash') return;
    if (method === stopsAt && attempts > 0) {
      stuck();
      await new Promise(() => {});
    } else await (method === 'sendTransaction' ? rig.control.lose({ path }) : rig.control.fault({ path, status: 500 }));
    attempts++;
  };
  void signAndSendSolanaOrder(orderOf(you.address, SOL, { comment: 'Rent' }), rig.signer(me));
  await isStuck;
  await rig.calm();
  return { me, you };
}

test.each(['sendTransaction', 'isBlockhashValid'])(
  'a process that ends at %s leaves a transfer that bars the next, until its outcome is told',
  async (method) => {
    const { me, you } = await payUnheard(method);
    rig.restart();
    expect(rig.recordsOf(me)).toMatchObject([
      { status: 'pending', isAwaited: true, tx: { amount: SOL, comment: 'Rent' } },
    ]);
    expect(() => rig.transfers.ensureNoneOpen(me.address, mainnet)).toThrow('earlierOpen');
    rig.transfers.ensureNoneOpen(me.address, { isTestnet: true });

    const { outcome } = await new Promise<SolanaTransferNews>((tell) => rig.transfers.listen(tell));
    expect(outcome.status).toBe('sent');
    expect(rig.recordsOf(me)).toMatchObject([{ status: 'sent' }]);
    expect(rig.store.keys()).toEqual([]);
    await signAndSendSolanaOrder(orderOf(you.address, SOL), rig.signer(me));
    expect(rig.chain.balance(you.address)).toBe(2n * SOL);
  },
);

test('a wallet that is removed leaves no transfer behind', async () => {
  const { me } = await payUnheard('isBlockhashValid');
  expect(rig.store.keys()).toHaveLength(1);
  rig.transfers.drop(me.address);
  rig.restart();
  expect([rig.store.keys(), rig.recordsOf(me)]).toEqual([[], []]);
});
