/*
 * Tests the card service from outside, over HTTP and a socket, against a local network started for
 * this file. One funded sample user and its token are shared by the tests, and the chain keeps its
 * state between them, so their order matters where balances are concerned. The helpers in the
 * middle build real sign-in proofs with real keys, which lets the first test spoil one detail at a
 * time. The rest follow balances, the paging of events and the answers to payments.
 */
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { base58 } from '@scure/base';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { Address } from '@/ton/address';
import { toBase64, toHex } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import { sign } from '@/ton/keys/sign';
import { internal } from '@/ton/tlb/message';
import { storeStateInit } from '@/ton/tlb/stateInit';
import { type Person, people, sampleWallets, sendFrom } from '../people';
import { payerOf } from '../solana/payers';
import { type Localnet, startLocalnet } from '../start';
import { limitsBody, topUpBody } from './operations';

/**
 * The network's clock stands still at this second, so the age of a proof and the end of a payment
 * come out the same in each run.
 */
const NOW = 1_800_000_000;
const me = sampleWallets.v5R1;
const address = me.wallet.address.toString();

let localnet: Localnet;
let sample: Awaited<ReturnType<Localnet['control']['cardUser']>>;
let token: string;

beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0, now: () => NOW });
  // The coins must be there before the second test, which spends from this wallet.
  await localnet.control.fund({ address, amount: `${toNano('100')}` });
  sample = await localnet.control.cardUser({ address, sample: true });
  ({ token } = await localnet.control.cardToken({ address }));
});
afterAll(() => localnet.close());

/**
 * Gives the body of a good response but the bare status number of a failed one, so a test can
 * compare with 401 directly. A refusal with `ok: false` still comes as a body.
 */
async function ask(path: string, body: unknown, host: 'cardApi' | 'cardApiStage' = 'cardApi') {
  const response = await fetch(localnet.urls[host] + path, { method: 'POST', body: JSON.stringify(body) });
  return response.ok ? response.json() : response.status;
}

const sha256 = (...parts: (string | Uint8Array)[]) =>
  parts.reduce((hash, part) => hash.update(part), createHash('sha256')).digest();

/**
 * Signs a proof in the TON Connect layout: prefix, owner, domain length, domain, time and payload
 * are hashed, then hashed again behind the ff ff and "ton-connect" prefix. The options change the
 * signed data and the stated data together, so such a proof is properly signed yet wrong in
 * content.
 */
function proofOf({ keys }: Person, owner: Uint8Array, { domain = '127.0.0.1:4407', timestamp = NOW } = {}) {
  const [length, time] = [Buffer.alloc(4), Buffer.alloc(8)];
  length.writeUInt32LE(domain.length);
  // The time field has eight bytes in little-endian order. Writing the lower four is enough, as
  // NOW is below 4294967296 and the buffer starts as zeros.
  time.writeUInt32LE(timestamp);
  const message = sha256('ton-proof-item-v2/', owner, length, domain, time, 'any');
  const signature = sign(sha256(Uint8Array.of(255, 255), 'ton-connect', message), keys.secretKey);
  return { timestamp, domain: { lengthBytes: domain.length, value: domain }, payload: 'any', signature };
}

const entry = (stack: string, network: string, address: string, proof: object) => ({
  stack,
  network,
  key: { kind: 'tonconnect-v2', wallet: 'quillon', config: { address, proof } },
});

function ton(person: Person, options?: Parameters<typeof proofOf>[2], claimed = person.wallet.address) {
  // For TON the owner is the workchain in four bytes, zero here, followed by the address hash.
  // `claimed` can name another person's address while key and state init stay this person's, which
  // is how a false claim is made.
  const proof = proofOf(person, Buffer.concat([Buffer.alloc(4), claimed.hash]), options);
  return entry('ton', 'ton-mainnet', claimed.toRawString(), {
    ...proof,
    signature: toBase64(proof.signature),
    publicKey: toHex(person.keys.publicKey),
    walletStateInit: beginCell().storeWritable(storeStateInit(person.wallet.init)).endCell().toBase64(),
  });
}

function solana(person: Person) {
  // For Solana the owner is the public key alone, and the signature is written in base58 rather
  // than base64.
  const proof = proofOf(person, person.keys.publicKey);
  const publicKey = payerOf(person).address;
  return entry('solana', 'solana-mainnet', publicKey, {
    ...proof,
    signature: base58.encode(proof.signature),
    publicKey,
  });
}

test('a token is given for sound proofs alone, and holds on its own network until it is revoked', async () => {
  const { alice, boris } = people;
  const signIn = (body: unknown) => ask('/v2/user/wallet/connect', body);
  // Each attempt breaks one rule, and the expected messages below stand in the same order. The
  // last one is a sound proof, but an array with a TON entry alone is not an accepted shape, while
  // the same entry without the array is.
  const refusals = [
    await signIn(ton(alice, { domain: 'evil.test' })),
    await signIn(ton(alice, { timestamp: NOW - 901 })),
    await signIn(ton(alice, {}, boris.wallet.address)),
    await signIn({ ...ton(alice), network: 'ton-testnet' }),
    await signIn([ton(alice), solana(boris)]),
    await signIn([ton(alice)]),
  ];
  expect(refusals.map(({ error }) => error)).toEqual([
    'It is signed for evil.test',
    'It is not fresh',
    "The state init is not this address's",
    'It is for ton-testnet',
    'The Solana address is of another key',
    'It is no request to sign in',
  ]);

  expect((await signIn(ton(alice))).ok).toBe(true);
  // Signing in makes a token for someone who is not enrolled, so the state is "need-phone" and the
  // account list is refused. The card asked for below belongs to the sample user, so it is refused
  // too.
  const { token } = await signIn([ton(alice), solana(alice)]);
  expect(await ask('/account/state', { token })).toEqual({ ok: true, state: { state: 'need-phone' } });
  expect((await ask('/v2/account/list', { token })).ok).toBe(false);
  expect((await ask('/v2/card/events', { token, cardId: sample.accounts[0]!.cards[0]!.id })).ok).toBe(false);
  // The token was given on the main network's host, so the stage host does not know it.
  expect(await ask('/account/state', { token }, 'cardApiStage')).toBe(401);
  await localnet.control.cardRevoke({ address: alice.wallet.address.toString() });
  expect(await ask('/account/state', { token })).toBe(401);
});

test('balances follow the chain, the socket tells of them, and what is no deposit goes back', async () => {
  const balances = async () =>
    (await ask('/v2/account/list', { token })).list.map(({ balance }: { balance: string }) => balance);
  expect(await balances()).toEqual(['120000000', '8000000000', '30000000', '50000000']);

  const socket = new WebSocket(`${localnet.urls.cardApi.replace('http', 'ws')}/v2/updates`);
  const heard: string[] = [];
  socket.on('message', (text) => heard.push(JSON.parse(String(text)).type));
  await once(socket, 'open');
  socket.send(JSON.stringify({ type: 'connect', token }));
  // Waits for the reply to "connect"; the server adds the socket in the same step, so no later
  // news is missed.
  await once(socket, 'message');

  const chain = localnet.world.ton.mainnet;
  const send = async (reza: string, body: Cell) => {
    // All four messages go to the sample's second account, the coin account, whose balance is the
    // one at index 1. The blocks are made before the next send.
    sendFrom(chain, me, NOW, internal({ to: Address.parse(sample.accounts[1]!.address), value: toNano(reza), body }));
    await localnet.control.blocks();
  };
  // The first message adds 2. The second carries 1.05 but states a top-up of 1, and 1 is what
  // counts. The third sets limits and adds nothing; the fourth has the comment in the wrong case,
  // so its 50 goes back.
  await send('2', commentBody('Top Up'));
  await send('1.05', topUpBody(toNano('1')));
  await send('0.05', limitsBody({ onetime: 1n, daily: 2n, monthly: 3n }));
  await send('50', commentBody('top up'));
  // About 3.1 has left the wallet for good, so it holds a little under 96.9 after fees. Had the 50
  // stayed away, it would be below 47.
  expect(chain.account(me.wallet.address).balance).toBeGreaterThan(toNano('96'));
  // The start of 8 plus 2 and 1 makes 11, with nine decimals.
  expect((await balances())[1]).toBe('11000000000');
  // Polled because socket messages arrive after the blocks are done. The returned 50 brings no
  // message of its own.
  await expect.poll(() => heard).toEqual(['connected', 'balance_change', 'balance_change', 'limits_change']);
});

test('the public list has Solana accounts only for the address that was sent, and events come in pages', async () => {
  const own = { network: 'ton-mainnet', address };
  const names = async (body: object) =>
    (await ask('/v2/public/accounts', { walletKind: 'quillon', ...body })).accounts.map(
      ({ name }: { name: string }) => name,
    );
  expect(await names(own)).not.toContain('Travel');
  // The same question with the owner's Solana address added is what brings the "Travel" account
  // into view.
  expect(await names({ wallets: [own, { network: 'solana', address: payerOf(me).address }] })).toContain('Travel');

  const page = async (cursor?: string) =>
    (await ask('/v2/card/events', { token, cardId: sample.accounts[0]!.cards[0]!.id, limit: 40, cursor })).data;
  const first = await page();
  // The cursor is the id of the last event on the first page. The sample card has 44 events, so 4
  // are left and no further cursor is given.
  const second = await page(first.cursor);
  expect([first.events.length, second.events.length, second.cursor]).toEqual([40, 4, undefined]);
});

test('a payment takes one answer, and only in time', async () => {
  // Raises a fresh payment for each case, as one that has been answered cannot serve again.
  const raise = (more = {}) => localnet.control.cardPayment({ address, amount: '1', currency: 'EUR', ...more });
  const answer = async ({ id }: { id: string }) =>
    (await ask('/v2/user/otp/requests/confirm', { token, data: { id, status: 'CONFIRMED' } })).error;
  const first = await raise();
  // The array runs the two answers in turn: the first has no error, the second finds the payment
  // already confirmed.
  expect([await answer(first), await answer(first)]).toEqual([undefined, 'already_confirmed']);
  expect(await answer(await raise({ type: 'otp_code' }))).toBe('not_confirmation_type');
  // With the clock standing still, a payment given zero seconds is out of time at the moment it is
  // raised.
  expect(await answer(await raise({ seconds: 0 }))).toBe('expired');
});
