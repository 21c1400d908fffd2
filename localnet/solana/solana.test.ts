import { once } from 'node:events';
import { type Address, getBase64EncodedWireTransaction, type Instruction } from '@solana/kit';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { sampleWallets } from '../people';
import { type Localnet, startLocalnet } from '../start';
import { type Payer, payerNamed, signedBy, solTransfer, tokenTransfer, unsignedTransaction } from './payers';
import { solanaChain } from './SolanaChain';
import { solanaPeople } from './seed';
import { mints, tokenAccountOf } from './tokens';

const { me, alice } = solanaPeople;
const nobody = payerNamed('nobody');
let localnet: Localnet;

beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0 });
});
afterAll(() => localnet.close());

const ask = (path: string, body: unknown) =>
  fetch(localnet.urls.service + path, { method: 'POST', body: JSON.stringify(body) });
const post = async (path: string, body: unknown) => (await ask(path, body)).json();
const rpc = (method: string, ...params: unknown[]) =>
  post('/solana-rpc/public/mainnet/', { jsonrpc: '2.0', id: 1, method, params });
const send = (wire: string) => rpc('sendTransaction', wire, { encoding: 'base64' });
const chain = () => solanaChain(localnet.world);
const signed = (payer: Payer, instructions: Instruction[], signer = payer) =>
  getBase64EncodedWireTransaction(
    signedBy(
      { ...signer, address: payer.address },
      unsignedTransaction(payer.address, chain().blockhash, instructions),
    ),
  );
const payment = (amount: bigint, to = alice) => [solTransfer(alice.address, to.address, amount)];

beforeEach(() => localnet.control.solanaSlots({ count: 1 }).then(() => {}));

test('the sample wallet has its coins after 40 transactions, of which one failed', async () => {
  expect(await post('/solana/account/mainnet', me)).toMatchObject({ balance: '2000000000' });
  expect(await post('/solana/tokens/mainnet', me)).toMatchObject([
    { symbol: 'USDC', amount: '125000000', uiAmount: 125 },
    { symbol: 'USDY', uiAmount: 120 },
    { symbol: 'XAUt0', uiAmount: 0.02 },
  ]);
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
  const cursor: Record<string, unknown> = {};
  const signatures: string[] = [];
  for (let page = 0; page < 4; page++) {
    for (const { type, data } of (await post('/transactions/v3', { account, network: 'mainnet', cursor, limit: 32 }))
      .data) {
      if (type === 'ton') cursor.ton = { lt: data.lt, hash: data.hash };
      else {
        signatures.push(data.signature);
        const isUsdc = data.tokenTransfers.some(({ mint }: { mint: string }) => mint === mints.usdc);
        cursor[isUsdc ? 'solanaToken' : 'solana'] = { before: data.signature };
      }
    }
  }
  expect(signatures).toEqual(
    chain()
      .historyOf(me.address)
      .map(({ signature }) => signature),
  );
});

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
  expect([error.code, error.message, error.data?.err]).toEqual([code, expect.stringContaining(words), err]);
  expect(chain().landed.size).toBe(before);
});

test('a transaction runs once, becomes final in two slots, and later looks expired', async () => {
  const wire = signed(alice, payment(10n ** 9n, nobody));
  await localnet.control.lose({ path: '/solana-rpc/public/mainnet/sendTransaction', status: 502 });
  expect((await rpc('getLatestBlockhash')).result.value.blockhash).toBe(chain().blockhash);
  expect((await send(wire)).result).toBeUndefined();
  expect((await send(wire)).error.data.err).toBe('AlreadyProcessed');
  expect(chain().balance(nobody.address)).toBe(10n ** 9n);

  const { signature } = chain().historyOf(nobody.address)[0]!;
  for (const confirmationStatus of ['processed', 'confirmed', 'finalized']) {
    expect(await post('/solana/transaction/mainnet', { signature })).toMatchObject({ confirmationStatus, err: null });
    await localnet.control.blocks({ count: 1 });
  }
  await localnet.control.solanaSlots({ count: 400 });
  expect((await send(wire)).error.message).toBe('Transaction simulation failed: Blockhash not found');
  expect((await rpc('getSignatureStatuses', [signature])).result.value).toEqual([null]);
  expect(
    (await rpc('getSignatureStatuses', [signature], { searchTransactionHistory: true })).result.value,
  ).toMatchObject([{ err: null }]);
  expect((await ask('/solana-rpc/provider/mainnet/', {})).status).toBe(401);
});

test('without preflight a failing transaction lands, and costs the fee that the service named', async () => {
  const programAddress = 'ComputeBudget111111111111111111111111111111' as Address;
  const priority = [Uint8Array.of(2, 0x40, 0x0d, 3, 0), Uint8Array.of(3, 0xe8, 3, 0, 0, 0, 0, 0, 0)].map((data) => ({
    programAddress,
    data,
  }));
  const wire = signed(alice, [...priority, ...tokenTransfer(alice.address, me.address, mints.usdc, 10n ** 15n)]);
  expect(await post('/solana/transaction/fees/mainnet', { transaction: wire })).toEqual({ value: 5200 });
  await localnet.control.solanaSkipPreflight();
  const { meta } = (await rpc('getTransaction', (await send(wire)).result)).result;
  expect(meta).toMatchObject({ fee: 5200, err: { InstructionError: [3, { Custom: 1 }] } });
  expect(meta.logMessages.join()).toContain('insufficient funds');
});

test("the socket tells of a change of the owner's token account", async () => {
  const socket = new WebSocket(
    `${localnet.urls.service.replace('http', 'ws')}/solana/mainnet/account/${me.address}/ws`,
  );
  await once(socket, 'open');
  const frame = once(socket, 'message');
  await localnet.control.fundSolana({ address: nobody.address, amount: '1', mint: mints.usdc });
  await localnet.control.fundSolana({ address: me.address, amount: '1', mint: mints.usdc });
  expect(JSON.parse(String((await frame)[0]))).toEqual({
    event: 'message',
    data: { result: { context: { slot: chain().slot } } },
  });
  await Promise.all([once(socket, 'close'), localnet.control.solanaDisconnect()]);
});

test('a node that is behind knows neither the newest block hash nor what has landed, and says how far it is', async () => {
  const before = chain().slot;
  await localnet.control.solanaSlots({ count: 5 });
  const { blockhash } = chain();
  const { result: signature } = await send(signed(alice, payment(5n)));
  await localnet.control.solanaLag({ node: 'public', slots: 5 });
  const says = async (method: string, ...params: unknown[]) => (await rpc(method, ...params)).result;
  expect(await says('isBlockhashValid', blockhash)).toEqual({ context: { slot: before }, value: false });
  expect((await says('getSignatureStatuses', [signature])).value).toEqual([null]);
  expect((await says('getLatestBlockhash')).value.blockhash).not.toBe(blockhash);
  const { error } = await rpc('isBlockhashValid', blockhash, { minContextSlot: before + 1 });
  expect(error).toMatchObject({ code: -32016, data: { contextSlot: before } });
  await localnet.control.solanaLag({ node: 'public', slots: 0 });
  expect(await says('isBlockhashValid', blockhash, { minContextSlot: before + 5 })).toMatchObject({ value: true });
});
