/*
 * Drives one running localnet over HTTP and a WebSocket, and compares its answers with the chain
 * object in the same process. The tests share that localnet and what they leave on it, so their
 * order matters: the first reads the seeded balances before later tests pay into the wallet.
 * Transactions are built by `signed` on the chain's current block hash and go out through `send`.
 * Slots are moved by hand through `localnet.control`, which is how finality, expiry and lag are
 * reached.
 */
import { once } from 'node:events';
import { base64 } from '@scure/base';
import { type Address, getBase64EncodedWireTransaction, type Instruction } from '@solana/kit';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { parsePayLink, type SolanaTransferRequest } from '@/solana/payLink';
import { parseUnits } from '@/ton/coins';
import { sampleWallets } from '../people';
import { type Localnet, startLocalnet } from '../start';
import { type Payer, payerNamed, signedBy, solTransfer, tokenTransfer, unsignedTransaction } from './payers';
import { FINALITY, solanaChain } from './SolanaChain';
import { solanaPeople } from './seed';
import { mints, tokenAccountOf } from './tokens';
import { readTransaction } from './wire';

const { me, alice } = solanaPeople;
/**
 * Must have no SOL until the refusals are through, as two of them rest on that. The test after
 * them pays it 1 SOL.
 */
const nobody = payerNamed('nobody');
let localnet: Localnet;

beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0 });
});
afterAll(() => localnet.close());

/**
 * Gives the bare response, for when the status matters; `post` goes on to parse the JSON.
 */
const ask = (path: string, body: unknown) =>
  fetch(localnet.urls.service + path, { method: 'POST', body: JSON.stringify(body) });
const post = async (path: string, body: unknown) => (await ask(path, body)).json();
const rpc = (method: string, ...params: unknown[]) =>
  post('/solana-rpc/public/mainnet/', { jsonrpc: '2.0', id: 1, method, params });
/**
 * The preflight commitment is needed because the block hash in a fresh transaction isn't final
 * yet. Without it the node answers "Blockhash not found", as a later test shows.
 */
const send = (wire: string) => rpc('sendTransaction', wire, { encoding: 'base64', preflightCommitment: 'confirmed' });
const confirmed = { encoding: 'base64', commitment: 'confirmed' };
/**
 * A function, because `localnet` has no value until `beforeAll` has run.
 */
const chain = () => solanaChain(localnet.world);
/**
 * With another `signer`, that one's key signs but the signature is filed under the payer's
 * address, which makes a well-formed transaction with a wrong signature.
 */
const signed = (payer: Payer, instructions: Instruction[], signer = payer) =>
  getBase64EncodedWireTransaction(
    signedBy(
      { ...signer, address: payer.address },
      unsignedTransaction(payer.address, chain().blockhash, instructions),
    ),
  );
/**
 * By default alice pays herself, so a payment that lands costs her just the fee.
 */
const payment = (amount: bigint, to = alice) => [solTransfer(alice.address, to.address, amount)];

// The result is dropped on purpose: vitest would take a function returned from here for a cleanup
// step.
beforeEach(() => localnet.control.solanaSlots({ count: 1 }).then(() => {}));

test('the sample wallet has its coins after 40 transactions, of which one failed', async () => {
  expect(chain().balance(me.address)).toBe(2_000_000_000n);
  // An array has to match in length too, so this also proves that the airdropped token isn't
  // listed.
  expect(await post('/solana/tokens/mainnet', me)).toMatchObject([
    { symbol: 'USDC', amount: '125000000', uiAmount: 125 },
    { symbol: 'USDY', uiAmount: 120 },
    { symbol: 'XAUt0', uiAmount: 0.02 },
  ]);
  // The failed transfer of 40 SOL counts among the 40, since it landed and paid its fee.
  const history = chain().historyOf(me.address);
  expect([history.length, history.filter(({ err }) => err).length]).toEqual([40, 1]);
});

test('the combined history pages through all three sources without a gap or a double', async () => {
  const solanaATAaddress = tokenAccountOf(me.address, mints.usdc);
  const account = {
    tonAddress: sampleWallets.v5R1.wallet.address.toString(),
    solanaAddress: me.address,
    solanaATAaddress,
  };
  // Holds one position for each source: `ton`, `solana` and `solanaToken`. It starts empty, which
  // asks for the newest rows.
  const cursor: Record<string, unknown> = {};
  const signatures: string[] = [];
  // Four pages of 32 leave room for 128 rows, TON's included, which is more than the 40 Solana
  // transactions need.
  for (let page = 0; page < 4; page++) {
    for (const { type, data } of (await post('/transactions/v3', { account, network: 'mainnet', cursor, limit: 32 }))
      .data) {
      if (type === 'ton') cursor.ton = { lt: data.lt, hash: data.hash };
      else {
        signatures.push(data.signature);
        // A row moves only the cursor of the source it came from. Moving the wrong one would skip
        // rows there or fetch some again.
        const isUsdc = data.tokenTransfers.some(({ mint }: { mint: string }) => mint === mints.usdc);
        cursor[isUsdc ? 'solanaToken' : 'solana'] = { before: data.signature };
      }
    }
  }
  // Comparing whole lists in order catches a gap, a double and a wrong order alike.
  expect(signatures).toEqual(
    chain()
      .historyOf(me.address)
      .map(({ signature }) => signature),
  );
});

// The wires are functions because this table is built before `beforeAll` has started the chain.
// 1,648 base64 characters are 1,236 bytes, 4 more than a transaction may have. Cutting 24
// characters, a multiple of 4, leaves valid base64, so it is the message that can't be read. In
// the rent case account 1 is the recipient, which 1 lamport can't keep alive.
test.each([
  [
    'more than there is',
    () => signed(alice, payment(10n ** 15n)),
    -32002,
    'Error processing Instruction 0: custom program error: 0x1',
    { InstructionError: [0, { Custom: 1 }] },
  ],
  [
    'less than the rent',
    () => signed(alice, payment(1n, nobody)),
    -32002,
    'insufficient funds for rent',
    { InsufficientFundsForRent: { account_index: 1 } },
  ],
  [
    'a payer without SOL',
    () => signed(nobody, [solTransfer(nobody.address, me.address, 1n)]),
    -32002,
    'no record of a prior credit',
    'AccountNotFound',
  ],
  [
    "another's signature",
    () => signed(alice, payment(1n), nobody),
    -32003,
    'signature verification failure',
    undefined,
  ],
  ['too many bytes', () => 'A'.repeat(1648), -32602, 'transaction too large', undefined],
  ['a cut message', () => signed(alice, payment(1n)).slice(0, -24), -32602, 'failed to deserialize', undefined],
])('the node refuses %s, and it costs nothing', async (_name, wire, code, words, err) => {
  const before = chain().landed.size;
  const { error } = await send(wire());
  // The last two cases and the bad signature are turned down without a simulation, so their errors
  // carry no `err`.
  expect([error.code, error.message, error.data?.err]).toEqual([code, expect.stringContaining(words), err]);
  // What doesn't land can't be charged, so an unchanged count stands for "costs nothing".
  expect(chain().landed.size).toBe(before);
});

test('a transaction runs once, becomes final after 32 slots, and later looks expired', async () => {
  // The same bytes are sent each time. A newly built transaction could have another block hash,
  // and so another signature, and would run again.
  const wire = signed(alice, payment(10n ** 9n, nobody));
  // Only the answer gets lost: the transaction runs, though the sender sees a 502. That is why the
  // second try hears `AlreadyProcessed`.
  await localnet.control.lose({ path: '/solana-rpc/public/mainnet/sendTransaction', status: 502 });
  expect((await rpc('getLatestBlockhash', confirmed)).result.value.blockhash).toBe(chain().blockhash);
  expect((await send(wire)).result).toBeUndefined();
  expect((await send(wire)).error.data.err).toBe('AlreadyProcessed');
  // 1 SOL and not 2: the repeated send moved nothing.
  expect(chain().balance(nobody.address)).toBe(10n ** 9n);

  const { signature } = chain().historyOf(nobody.address)[0]!;
  // The number says how far to go after the check, not before it. The status is thus read 0, 1 and
  // 32 slots after landing, and the last 0 moves nothing.
  for (const [slots, confirmationStatus] of [
    [1, 'processed'],
    [31, 'confirmed'],
    [0, 'finalized'],
  ] as const) {
    expect(chain().statusOf(signature)).toMatchObject({ confirmationStatus, err: null });
    await localnet.control.blocks({ count: slots });
  }
  // Far enough for the block hash to expire. The old wire is now refused for its hash instead of
  // as already processed, though it did run.
  await localnet.control.solanaSlots({ count: 400 });
  expect((await send(wire)).error.message).toBe('Transaction simulation failed: Blockhash not found');
  // Without `searchTransactionHistory` the node looks only at recent signatures, so null here
  // doesn't mean that the transaction never landed.
  expect((await rpc('getSignatureStatuses', [signature])).result.value).toEqual([null]);
  expect(
    (await rpc('getSignatureStatuses', [signature], { searchTransactionHistory: true })).result.value,
  ).toMatchObject([{ err: null }]);
  // The provider's path wants credentials, which this request lacks.
  expect((await ask('/solana-rpc/provider/mainnet/', {})).status).toBe(401);
});

test('without preflight a failing transaction lands, and costs the fee that the node named', async () => {
  const programAddress = 'ComputeBudget111111111111111111111111111111' as Address;
  // Both numbers are little-endian after the kind byte: 0x030d40 is 200,000 compute units, and
  // 0x03e8 is a price of 1,000 microlamports for each. That makes 200,000,000 microlamports, or
  // 200 lamports, on top of 5,000 for the one signature: 5,200.
  const priority = [Uint8Array.of(2, 0x40, 0x0d, 3, 0), Uint8Array.of(3, 0xe8, 3, 0, 0, 0, 0, 0, 0)].map((data) => ({
    programAddress,
    data,
  }));
  const wire = signed(alice, [...priority, ...tokenTransfer(alice.address, me.address, mints.usdc, 10n ** 15n)]);
  // The node prices the message alone, so the signatures are taken off first.
  const message = Buffer.from(readTransaction(base64.decode(wire)).messageBytes).toString('base64');
  const priced = async () => (await rpc('getFeeForMessage', message, confirmed)).result.value;
  expect(await priced()).toBe(5200);
  // Has to come before `send`: preflight would refuse this transaction, and nothing would land or
  // cost a fee.
  await localnet.control.solanaSkipPreflight();
  const { meta } = (await rpc('getTransaction', (await send(wire)).result, confirmed)).result;
  // Instructions 0 and 1 set the priority, so 3 is the second one of `tokenTransfer`, the transfer
  // itself.
  expect(meta).toMatchObject({ fee: 5200, err: { InstructionError: [3, { Custom: 1 }] } });
  expect(meta.logMessages.join()).toContain('insufficient funds');
});

test('a node answers by the newest final slot, unless it is asked for what is confirmed', async () => {
  const newcomer = payerNamed('newcomer');
  const purse = tokenAccountOf(newcomer.address, mints.usdc);
  // Makes all that earlier tests did final, so that the final and the confirmed view start out
  // equal.
  await localnet.control.solanaSlots({ count: FINALITY });
  // A missing account reads as 0 lamports.
  const lamportsOf = async (address: string, form?: object) =>
    (await rpc('getAccountInfo', address, { ...confirmed, ...form })).result.value?.lamports ?? 0;
  // Overrides the commitment in `confirmed`. `JSON.stringify` drops undefined, so the request
  // names none and the node falls back on final.
  const final = { commitment: undefined };
  const had = await lamportsOf(alice.address);
  const wire = signed(alice, [
    ...payment(10n ** 9n, newcomer),
    ...tokenTransfer(alice.address, newcomer.address, mints.usdc, 5n),
  ]);
  const { result: signature } = await send(wire);

  const next = signed(newcomer, [solTransfer(newcomer.address, me.address, 1000n)]);
  // Sent without a preflight commitment, so the node checks it against the final slot, where this
  // block hash isn't known yet.
  const early = await rpc('sendTransaction', next, { encoding: 'base64' });
  expect(early.error.message).toContain('Blockhash not found');
  for (const form of [{}, final]) {
    const isFinal = form === final;
    expect(await lamportsOf(newcomer.address, form)).toBe(isFinal ? 0 : 10 ** 9);
    // The purse holds 5 units of USDC, but the lamports seen here are its rent. They show whether
    // the account exists.
    expect((await lamportsOf(purse, form)) > 0).toBe(!isFinal);
    expect((await lamportsOf(alice.address, form)) === had).toBe(isFinal);
    // The replaced block hash keeps "Blockhash not found" from hiding the answer that matters,
    // whether the payer exists in that view.
    const { result } = await rpc('simulateTransaction', next, { ...confirmed, ...form, replaceRecentBlockhash: true });
    expect(result.value.err).toBe(isFinal ? 'AccountNotFound' : null);
    expect((await rpc('getTransaction', signature, { ...confirmed, ...form })).result === null).toBe(isFinal);
  }

  // The past was only looked at.
  expect(await lamportsOf(newcomer.address)).toBe(10 ** 9);
  await localnet.control.solanaSlots({ count: FINALITY });
  expect(await lamportsOf(newcomer.address, final)).toBe(10 ** 9);
});

test('the socket tells of the account itself, and not of its tokens', async () => {
  const socket = new WebSocket(
    `${localnet.urls.service.replace('http', 'ws')}/solana/mainnet/account/${me.address}/ws`,
  );
  await once(socket, 'open');
  // Listens before the funding, or the message could pass unheard.
  const frame = once(socket, 'message');
  // The USDC goes first. If it caused a message, `once` would catch that one, and an older slot in
  // it would fail the check below.
  await localnet.control.fundSolana({ address: me.address, amount: '1', mint: mints.usdc });
  await localnet.control.fundSolana({ address: me.address, amount: '1' });
  expect(JSON.parse(String((await frame)[0]))).toEqual({
    event: 'message',
    data: { result: { context: { slot: chain().slot } } },
  });
  // The array is evaluated in order, so the listener stands before the connection is cut.
  await Promise.all([once(socket, 'close'), localnet.control.solanaDisconnect()]);
});

test('the shop takes its own bills, paid as the protocol has it, and says what is wrong with others', async () => {
  const page = async (order: number) => (await fetch(`${localnet.urls.service}/solana-shop/orders/${order}`)).text();
  // The page encodes the link once more inside its own address, so it is decoded before the app's
  // parser reads it.
  const linkOn = (text: string) => {
    const [, link] = /\?link=([^"]+)"/.exec(text)!;
    return parsePayLink(decodeURIComponent(link!)) as SolanaTransferRequest;
  };
  let order = 0;
  for (const [verdict, change] of [
    ['Paid', {}],
    ['too little has arrived', { amount: 900_000n }],
    ['the transfer has not the references of the bill', { references: [0] }],
    ['the transfer has not the references of the bill', { references: [1, 0] }],
    ['the memo of the bill does not stand right before the transfer', { memo: 'Something else' }],
    ['the memo of the bill does not stand right before the transfer', { signsMemo: true }],
    ['the last instruction is no transfer', { isMemoLast: true }],
  ] as const) {
    // Runs in step with `order`: odd orders get 6 decimals for USDC, even ones 9 for SOL. Each
    // verdict is thus tried with both coins, over 14 orders.
    for (const decimals of [6, 9]) {
      order++;
      const { recipient, amount, splToken, reference, memo } = linkOn(await page(order));
      // `change` comes last and replaces what the bill asks for. 900,000 falls short of both
      // bills, 1_000_000n and 50_000_000n.
      const given = { amount: parseUnits(amount!, decimals), references: [0, 1], memo: memo!, ...change };
      const to = recipient as Address;
      const instructions = splToken
        ? tokenTransfer(alice.address, to, splToken as Address, given.amount)
        : [solTransfer(alice.address, to, given.amount)];
      // The transfer is the last instruction. Whatever `tokenTransfer` puts before it stays in
      // front, and the memo goes in between.
      const transfer = instructions.pop()!;
      // Role 0 is a read-only account that doesn't sign. Each variant keeps reference 0, without
      // which the shop wouldn't find the payment and would go on waiting.
      const accounts = given.references.map((index) => ({ address: reference![index] as Address, role: 0 }));
      // A memo with a signer, role 2, is valid on the chain, but the shop wants one without
      // accounts.
      const note = {
        programAddress: 'MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr' as Address,
        data: Buffer.from(given.memo),
        accounts: 'signsMemo' in given ? [{ address: alice.address, role: 2 }] : [],
      };
      const withReferences = { ...transfer, accounts: [...transfer.accounts!, ...accounts] };
      const end = 'isMemoLast' in given ? [withReferences, note] : [note, withReferences];
      expect(await page(order)).toContain('Waiting for your payment');
      // The chain takes all of these payments, so a bad verdict comes from the shop alone.
      expect((await send(signed(alice, [...instructions, ...end]))).error).toBeUndefined();
      // 'Paid' can't match by accident: the refusal is written "Not paid", with a small p.
      expect(await page(order)).toContain(verdict);
    }
  }
});

test('a node that is behind knows neither the newest block hash nor what has landed, and says how far it is', async () => {
  const before = chain().slot;
  await localnet.control.solanaSlots({ count: 5 });
  const { blockhash } = chain();
  const { result: signature } = await send(signed(alice, payment(5n)));
  // From 5 slots back the node stands exactly at `before`, ahead of both the new block hash and
  // the payment.
  await localnet.control.solanaLag({ node: 'public', slots: 5 });
  const says = async (method: string, ...params: unknown[]) => (await rpc(method, ...params)).result;
  expect(await says('isBlockhashValid', blockhash, confirmed)).toEqual({ context: { slot: before }, value: false });
  expect((await says('getSignatureStatuses', [signature])).value).toEqual([null]);
  expect((await says('getLatestBlockhash', confirmed)).value.blockhash).not.toBe(blockhash);
  // A minimum of one slot more than the node has turns a plain but outdated answer into an error
  // that tells its slot.
  const { error } = await rpc('isBlockhashValid', blockhash, { ...confirmed, minContextSlot: before + 1 });
  expect(error).toMatchObject({ code: -32016, data: { contextSlot: before } });
  // Without the lag the same question succeeds, even with the chain's newest slot as the minimum.
  await localnet.control.solanaLag({ node: 'public', slots: 0 });
  expect(await says('isBlockhashValid', blockhash, { ...confirmed, minContextSlot: before + 5 })).toMatchObject({
    value: true,
  });
});
