/*
 * Tests the services against a world without the seed, which is reset before each test. The usual
 * course is that controls prepare something, `control.blocks` brings it onto the chain, and `ask`
 * reads it back over HTTP as the app would. Some tests write to the chain directly to create
 * contracts that no control would make. The clock is fixed at `start`, on which the signed storage
 * requests depend.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { Address } from '@/ton/address';
import { toBase64, utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { TonClient4 } from '@/ton/client/TonClient4';
import { JettonWallet } from '@/ton/contracts/jetton';
import { safeSign } from '@/ton/keys/sign';
import { people, sendFrom } from './people';
import { type Localnet, startLocalnet } from './start';
import { contractCode } from './ton/codes';
import { dollarMaster } from './ton/genesis';
import { jettonTransfer } from './ton/jettons';

/**
 * A constant and not the localnet's clock, because the table of refused requests is built while
 * the module loads, before any server runs.
 */
const start = 1_790_000_000;
const { alice, boris } = people;
const [owner, friend] = [alice, boris].map(({ wallet }) => wallet.address) as [Address, Address];

let localnet: Localnet;
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0, now: () => start });
});
beforeEach(() => localnet.control.reset());
afterAll(() => localnet.close());

/**
 * Keeps the status for tests of refusals. An empty body, as with status 204, stays '' and is not
 * parsed, which would throw.
 */
async function ask(path: string, body?: unknown) {
  const request = body === undefined ? {} : { method: 'POST', body: JSON.stringify(body) };
  const response = await fetch(localnet.urls.service + path, request);
  const text = await response.text();
  return { status: response.status, body: text && JSON.parse(text) };
}

const hintsOf = async (address: Address) => (await ask(`/hints/full/${address}`)).body;

/**
 * The master comes first, since funding needs its address. The 10 coins let the owner pay for a
 * transfer later on. `amount` is in the smallest unit: '500' is 5 CUP at two decimals.
 */
async function giveCoffee(amount: string) {
  const { control } = localnet;
  const { address: jetton } = await control.jetton({ name: 'Coffee', symbol: 'CUP', decimals: 2, usd: 0.5 });
  await control.fund({ address: owner.toString(), amount: `${10n ** 10n}` });
  await control.fund({ address: owner.toString(), amount, jetton });
  await control.blocks();
  return jetton;
}

test('hints, get-methods and the wallet reader agree when jettons move', async () => {
  const master = await giveCoffee('500');
  const client = new TonClient4({ endpoint: localnet.urls.mainnet });
  const [{ walletAddress }] = (await hintsOf(owner)).hints;
  const wallet = Address.parse(walletAddress.address);
  const message = jettonTransfer({ wallet, from: owner, to: friend, amount: 200n });
  sendFrom(localnet.world.ton.mainnet, alice, start, message);
  // The number of the block in which the transfer has fully arrived; the reads below are compared
  // at this point.
  const { seqno } = await localnet.control.blocks();

  // 500 less the 200 sent leaves 300. Each balance is then read by several routes and once from
  // the contract itself, and all must agree.
  for (const [address, balance] of [
    [owner, '300'],
    [friend, '200'],
  ] as const) {
    const { hints, addressesIndex } = await hintsOf(address);
    expect(hints).toMatchObject([{ balance, price: { prices: { USD: 0.5, EUR: 0.46 } }, jetton: { decimals: 2 } }]);
    const wallet = hints[0].walletAddress.address;
    // Master and jetton wallet both point to the position of their hint in the list, here the
    // first.
    expect(addressesIndex).toEqual({ [master]: 0, [wallet]: 0 });

    const asked = { address: `${address}`, master, isTestnet: false, seqno };
    expect((await ask('/jettons/wallet/address', asked)).body).toEqual({ address: wallet });
    const state = { balance, owner: `${address}`, master };
    expect((await ask(`/jettons/wallet/${wallet}?seqno=${seqno}`)).body).toEqual(state);
    expect((await ask(`/metadata/${wallet}`)).body).toEqual({ seqno, jettonWallet: { ...state, address: wallet } });
    const contract = client.open(JettonWallet.create(Address.parse(wallet)));
    expect(await contract.getBalance()).toBe(BigInt(balance));
  }
  // The friend's own address is an ordinary wallet and not a jetton wallet, so there is nothing to
  // tell. The next line asks for a block that doesn't exist yet, which is an error instead.
  expect((await ask(`/jettons/wallet/${friend}?seqno=${seqno}`)).status).toBe(204);
  expect((await ask(`/jettons/wallet/${walletAddress.address}?seqno=${seqno + 1}`)).status).toBe(404);
});

test('believes no contract that its master does not confirm', async () => {
  const master = Address.parse(await giveCoffee('500'));
  const code = contractCode('jettonWallet');
  // Forged data in the layout of a jetton wallet: balance, owner, master, code. It claims a
  // fortune for the friend, but lies at an address that the master would not name for him.
  const data = beginCell().storeCoins(10n ** 15n);
  data.storeAddress(friend).storeAddress(master).storeRef(code);
  const address = new Address(0, new Uint8Array(32).fill(1));
  const chain = localnet.world.ton.mainnet;
  chain.put({ address, code, data: data.endCell(), balance: 10n ** 9n });
  // `put` sets the account without a message, so a block is asked for by count.
  const { seqno } = await localnet.control.blocks({ count: 1 });
  // Shows that the forgery answers properly by itself. The empty results below therefore come from
  // asking the master, not from a contract that fails.
  expect(chain.run(address, 'get_wallet_data', []).exitCode).toBe(0);

  expect(await hintsOf(friend)).toEqual({ hints: [], addressesIndex: {} });
  expect((await ask(`/metadata/${address}`)).body).toEqual({ seqno });
  expect((await ask(`/contract/info/${address}`)).body).toBeNull();
  expect((await ask(`/contract/info/${master}`)).body).toEqual({ name: 'Coffee', kind: 'jetton-master' });
});

test('odd contracts neither break the hints nor hide later jettons', async () => {
  const chain = localnet.world.ton.mainnet;
  const at = (byte: number) => new Address(0, new Uint8Array(32).fill(byte));
  // Three bits, too few for a minter's data or for an address.
  const rubbish = beginCell().storeUint(0b111, 3).endCell();
  chain.put({ address: at(1), code: contractCode('jettonMinter'), data: rubbish, balance: 10n ** 9n });
  // Each of its get-methods leaves a continuation.
  chain.put({ address: at(2), code: beginCell().storeUint(0x90, 8).endCell(), data: rubbish, balance: 10n ** 9n });
  await localnet.control.jetton({ address: at(3).toString() });
  // Here the master itself is in order, but its answer about wallets is a slice that holds no
  // address.
  chain.script(at(3), { methods: { get_wallet_address: () => [{ type: 'slice', cell: rubbish }] } });
  await localnet.control.blocks({ count: 1 });
  expect((await hintsOf(owner)).hints).toEqual([]);

  // This jetton comes after the odd ones, so it is found only if their failures didn't end the
  // search.
  await giveCoffee('5');
  expect((await hintsOf(owner)).hints).toMatchObject([{ balance: '5', jetton: { symbol: 'CUP' } }]);
});

test('lists the most valuable first, an imitation before all, and jettons that wait to be claimed', async () => {
  const { control } = localnet;
  const address = owner.toString();
  await control.jettons({ address, count: 3 });
  const dollars = dollarMaster.mainnet.toString();
  await control.fund({ address, amount: '1000000', jetton: dollars, unclaimed: true });
  await control.imitation({ address, amount: '1' });
  await control.blocks();

  const { hints } = await hintsOf(owner);
  const symbols = hints.map(({ jetton }: { jetton: { symbol: string } }) => jetton.symbol);
  // The two dollars have the same symbol. The address checked next proves that the real one is
  // second and the imitation first.
  expect(symbols).toEqual(['USD₮', 'USD₮', 'TOK3', 'TOK2', 'TOK1']);
  expect(hints[1]).toMatchObject({ balance: '1000000', jetton: { address: dollars }, extensions: ['custom_payload'] });
  // The claim list must name the same jetton wallet as the hint, although the tokens are still
  // unclaimed.
  const [unclaimed] = (await ask(`/mintless/jettons/${owner}`)).body;
  expect(unclaimed).toMatchObject({ balance: '1000000', walletAddress: hints[1].walletAddress });
});

const content = (text: string) => utf8.encode(text);

/**
 * Signs as alice: key, then for a write the hash of the value and its sequence number, then the
 * time. The service must rebuild the same bits in the same order. A write takes 256 + 256 + 32 +
 * 32 = 576 bits, which fits into one cell of 1023. Without a value it makes a read request; an
 * empty string still counts as a write.
 */
function storageRequest({ time = start + 60, value, seq = 0 }: { time?: number; value?: string; seq?: number }) {
  const { publicKey: key, secretKey } = alice.keys;
  const cell = beginCell().storeBytes(key);
  if (value !== undefined) cell.storeBytes(sha256(content(value))).storeUint(seq, 32);
  const signature = safeSign(cell.storeUint(time, 32).endCell(), secretKey);
  const base = { key: toBase64(key), signature: toBase64(signature), time };
  return value === undefined ? base : { ...base, seq, value: toBase64(content(value)) };
}

test('of two writes with one sequence number one wins, and the other gets its value', async () => {
  const { control } = localnet;
  expect((await ask('/storage/read', storageRequest({}))).body).toEqual({ ok: true, value: { seq: 0, value: null } });
  // Holding writes back makes the race certain: both requests, each with sequence number 0, are
  // waiting before either is handled.
  await control.holdWrites();
  // Not awaited here, since neither gets an answer before the release.
  const writes = ['one', 'two'].map((value) => ask('/storage/write', storageRequest({ value })));
  await expect.poll(() => control.holdWrites()).toEqual({ waiting: 2 });
  await control.holdWrites({ release: true });

  const answers = (await Promise.all(writes)).map(({ body }) => body);
  // Either may win, so the expectations are built from the answers. The winner raises the number
  // from 0 to 1, and the loser is told that number and the winner's value.
  const winner = answers.findIndex(({ updated }) => updated);
  const current = { seq: 1, value: toBase64(content(['one', 'two'][winner]!)) };
  expect(answers[winner]).toEqual({ updated: true, current });
  expect(answers[1 - winner]).toEqual({ updated: false, current });

  // Damage changes the stored value but leaves its sequence number at 1.
  await control.damage();
  const { body } = await ask('/storage/read', storageRequest({}));
  expect(body.value).toEqual({ seq: 1, value: expect.not.stringContaining(current.value) });
});

// Each row has one mistake. `storageRequest` signs for `start + 60` unless told otherwise, so
// changing the time to `start + 61` or the value to 'b' afterwards leaves a signature that no
// longer fits. One second before `start` is already too old, and 601 after it too far ahead.
test.each([
  [403, 'past time', '/storage/read', storageRequest({ time: start - 1 })],
  [403, 'time too far ahead', '/storage/read', storageRequest({ time: start + 601 })],
  [403, 'signature of another time', '/storage/read', { ...storageRequest({}), time: start + 61 }],
  [
    403,
    'signature of another value',
    '/storage/write',
    { ...storageRequest({ value: 'a' }), value: toBase64(content('b')) },
  ],
  [
    400,
    'odd number of addresses',
    '/push/register',
    { token: 't', appPublicKey: toBase64(sha256(content(''))), addresses: ['a'] },
  ],
  [400, 'no key', '/connect/grant', { keys: [] }],
  [400, 'no currencies', '/v2/rates', { network: 'mainnet', tokens: ['ton'] }],
])('answers %i to a request with %s', async (status, _, path, body) => {
  expect((await ask(path, body)).status).toBe(status);
});

test('keeps what devices report', async () => {
  const solana = '11111111111111111111111111111111';
  const registration = { token: 't', appPublicKey: toBase64(alice.keys.publicKey), addresses: [`${owner}`, solana] };
  expect((await ask('/push/register', registration)).status).toBe(200);
  // Must come before the grants, which are sent together.
  await localnet.control.refuseKey({ key: 'bad' });
  const grants = ['good', 'bad'].map((key) => ask('/connect/grant', { key }));
  expect((await Promise.all(grants)).map(({ status }) => status)).toEqual([200, 403]);
  const received = await localnet.control.received();
  // The refused grant leaves no trace; only accepted reports are kept.
  expect(received.map(({ name, body }) => [name, body])).toEqual([
    ['push', registration],
    ['grant', { key: 'good' }],
  ]);
});

test('publishes documents that tests replace, for one network at a time', async () => {
  const { control } = localnet;
  await control.document({ name: 'appConfig', network: 'testnet', value: { features: {} } });
  expect((await ask('/appconfig/testnet')).body).toEqual({ features: {} });
  expect((await ask('/appconfig/mainnet')).body.features.swap).toBe(true);
  expect((await ask('/appconfig/othernet')).status).toBe(404);
  // Without a value the replacement is taken back and the default returns.
  await control.document({ name: 'appConfig', network: 'testnet' });
  expect((await ask('/appconfig/testnet')).body.features.swap).toBe(true);

  // With no change known, the price keeps only `usd`, and the TON entry of the rates is there but
  // empty.
  await control.price({ usd: 2, change: null });
  expect((await ask('/v2/price')).body.price).toEqual({ usd: 2 });
  const rates = await ask('/v2/rates', { network: 'mainnet', tokens: ['ton'], currencies: ['usd'] });
  expect(rates.body).toEqual({ rates: { TON: {} } });
});

test('lists the names of an owner as NFTs, page by page', async () => {
  // One name comes without its ending and one with it; both are listed with '.ton'.
  for (const name of ['one', 'two.ton']) await localnet.control.name({ name, address: `${owner}` });
  await localnet.control.blocks({ count: 1 });
  const { data } = (await ask(`/nfts/${owner}?first=1`)).body;
  expect(data.items).toMatchObject([{ name: 'one.ton', kind: 'DnsItem', ownerAddress: `${owner}` }]);
  // The cursor of one page asks for the next, and null marks the last.
  const next = await ask(`/nfts/${owner}?first=1&after=${data.cursor}`);
  expect(next.body.data).toMatchObject({ items: [{ name: 'two.ton' }], cursor: null });
  expect([(await ask(`/nfts/${friend}`)).body.data.items, (await ask('/nfts/nobody')).status]).toEqual([[], 400]);
});

test('takes an error report only when it is whole', async () => {
  const report = { message: 'Fault', platform: 'android', appVersion: '1.0.0' };
  expect((await ask('/client-error/report', report)).status).toBe(204);
  // JSON leaves out undefined fields, so this report arrives without a platform.
  expect((await ask('/client-error/report', { ...report, platform: undefined })).status).toBe(400);
});
