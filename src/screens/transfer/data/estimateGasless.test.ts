/*
 * Answers the gasless estimate with made-up relay replies and checks which of them become an offer
 * to sign. `payment` and `fee` build the two honest messages, and the cases change a detail or the
 * list itself. The `estimate` helper stubs `fetch` before it asks, and the stub is removed after
 * each test. Good replies are checked for the amount the recipient gets, bad ones for raising.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createBackoffFailable } from '@/core/calls/backoff';
import { fetchGaslessSend } from '@/sync/transfers/gaslessRelay';
import { Address } from '@/ton/address';
import { toHex } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import { type JettonTransfer, jettonTransferBody, readJettonTransfer } from '@/ton/contracts/jettonTransfer';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { estimateGasless } from './estimateGasless';

const addressOf = (byte: number) => new Address(0, new Uint8Array(32).fill(byte));
const [master, jettonWallet, relay, friend, thief] = [
  addressOf(1),
  addressOf(2),
  addressOf(3),
  addressOf(4),
  addressOf(5),
];
const wallet = contractFromPublicKey(new Uint8Array(32), WalletVersions.v5R1);

/**
 * The user wants to send 80 units. The relay is asked about one unit less, which is why `payment`
 * carries 79 by default.
 */
const asked: JettonTransfer = {
  queryId: 0n,
  amount: 80n,
  destination: friend,
  responseDestination: wallet.address,
  customPayload: null,
  forwardTonAmount: 1n,
  forwardPayload: commentBody('8412073'),
};

const carrying = (body: Cell) => ({
  address: jettonWallet.toRawString(),
  amount: '50000000',
  payload: toHex(body.toBoc()),
});
const payment = (changes: Partial<JettonTransfer> = {}) =>
  carrying(jettonTransferBody({ ...asked, amount: 79n, ...changes }));
/**
 * The relay's commission: 10 units, as the default answer names, and no memo. `changes` come last,
 * so a case can override any of this.
 */
const fee = (changes: Partial<JettonTransfer> = {}) =>
  payment({ amount: 10n, destination: relay, forwardPayload: null, ...changes });

/**
 * Builds a new response for each call, since a response's body can be read only once.
 */
const answerWith = (body: unknown, status = 200) =>
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(body), { status }));

function estimate(answer: object, balance = 100) {
  answerWith({ ok: true, relay_address: '', commission: '10', from: '', valid_until: 0, ...answer });
  const asking = { wallet, network: { isTestnet: false }, master, jettonWallet, balance: BigInt(balance) };
  const request = { ...asking, transfer: asked, relay, stateInit: null, tonFees: 1n };
  // Allows one failure in place of the default three, so that the tests for bad answers end
  // sooner.
  return estimateGasless(request, { retry: createBackoffFailable({ maxFailureCount: 1 }) });
}

afterEach(() => {
  vi.unstubAllGlobals();
});

// The commission is 10. A balance of 90 covers 80 and 10, while 89 covers just the relay's 79.
// With 80, even 79 is too much, and 80 - 10 = 70 is left. An amount other than the expected 79 was
// lowered by the relay and stays. With 9, nothing would be left after the commission, so the
// message isn't rewritten.
test.each([
  ['with something to spare, the whole amount', 100, 79n, 80n],
  ['with just enough, the whole amount', 90, 79n, 80n],
  ['one unit short, no more than is there', 89, 79n, 79n],
  ['of the whole balance, what the commission leaves', 80, 79n, 70n],
  ['of an amount that the relay lowered, that amount', 100, 60n, 60n],
  ['with a balance below the commission, what the relay wrote', 9, 79n, 79n],
])('the recipient gets, %s', async (_, balance, relayed, amount) => {
  const offer = await estimate({ messages: [fee(), payment({ amount: relayed })] }, balance);
  expect(offer).toMatchObject({ ok: true, amount, commission: 10n });
  // Reads the amounts back from the payloads, because the amount that is shown must be the one
  // that gets signed.
  const signed = offer.ok ? offer.messages.map(({ payload }) => readJettonTransfer(payload!)) : [];
  expect(signed).toMatchObject([{ amount: 10n }, { ...asked, amount }]);
});

// `tonFees` is 1n here, so the request attaches 50_000_001 nanotons, and 50_000_002 is one above
// that.
test.each([
  ['no messages', []],
  ['no commission', [payment()]],
  ['a third message', [payment(), fee(), fee({ destination: thief })]],
  ['the payment twice', [payment(), payment()]],
  ['the commission twice', [fee(), fee()]],
  ['another recipient', [payment({ destination: thief }), fee()]],
  ['more than was asked', [payment({ amount: 81n }), fee()]],
  ['another memo', [payment({ forwardPayload: commentBody('1') }), fee()]],
  ['no memo', [payment({ forwardPayload: null }), fee()]],
  ['a memo that never arrives', [payment({ forwardTonAmount: 0n }), fee()]],
  ['a higher commission than it names', [payment(), fee({ amount: 11n })]],
  ['a commission for somebody else', [payment(), fee({ destination: thief })]],
  ["another jetton's wallet", [payment(), { ...fee(), address: thief.toRawString() }]],
  ['more coins than two transfers need', [payment(), { ...fee(), amount: '50000002' }]],
  ['a negative value', [payment(), { ...fee(), amount: '-1' }]],
  ['a plain payment', [payment(), { ...fee(), payload: null }]],
  [
    'another operation',
    [payment(), carrying(jettonTransferBody({ ...asked, amount: 10n, destination: relay }, 0x595f07bc))],
  ],
  ['a transfer that is cut off', [payment(), carrying(beginCell().storeUint(0x0f8a7ea5, 32).endCell())]],
  ['a payload that is none', [payment(), { ...fee(), payload: 'zz' }]],
])('an answer with %s is never offered for signing', async (_, messages) => {
  // A balance of 1000 is ample for 80 and 10, so it's the messages that get the answer turned
  // down.
  await expect(estimate({ messages }, 1000)).rejects.toThrow();
});

test('a refusal is an answer, and any other shape a failure', async () => {
  const messages = [payment(), fee()];
  expect(await estimate({ ok: false, error: 'cooldown' })).toEqual({ ok: false, error: 'cooldown' });
  // `BigInt` would read '0xa' as 10, the very commission that `fee` pays, so only the way it is
  // written makes it fail.
  await expect(estimate({ messages, commission: '0xa' })).rejects.toThrow('an amount that is none');
  await expect(estimate({ messages, valid_until: '1' })).rejects.toThrow('Invalid gasless estimate response');

  const send = () => fetchGaslessSend({ wallet_public_key: '', boc: '' }, false);
  // Even with `ok: true` in the body, a status of 201 doesn't count as sent.
  answerWith({ ok: true }, 201);
  await expect(send()).rejects.toThrow('Failed to fetch gasless send');
  answerWith({ ok: false });
  await expect(send()).rejects.toThrow('Invalid gasless send response');
});
