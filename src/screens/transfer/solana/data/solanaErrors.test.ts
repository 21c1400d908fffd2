/*
 * Checks which words and which `isNetworkError` flag a failed Solana call ends up with, and that
 * text from programs or nodes doesn't leak into them. The failures come from real calls: against
 * the rig's chain, against a provider told to answer with a fault, or against a local socket that
 * refuses or resets. Each table row provokes one failure, which goes through `mapSolanaError` and
 * then `solanaErrorText`. The tests share one rig, so what a case changes on the chain, such as
 * passed slots, is there for the next.
 */
import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import { getSystemErrorMessage } from 'node:util';
import { AccountRole, address, getTransactionEncoder, type Instruction } from '@solana/kit';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { createSolanaRpc, type SolanaRpc } from '@/solana/rpc';
import { openSolanaRig, PROVIDER, SOL, type SolanaRig } from '@/testing/solanaRig';
import { utf8 } from '@/ton/bytes';
import type { HttpAdapter } from '@/ton/client/http';
import {
  type Payer,
  signedBy,
  solTransfer,
  tokenTransfer,
  unsignedTransaction,
} from '../../../../../localnet/solana/payers';
import { mints } from '../../../../../localnet/solana/tokens';
import { mapSolanaError, SendSolanaTransactionError, solanaErrorText } from './solanaErrors';

let rig: SolanaRig;
let client: SolanaRpc;
beforeAll(async () => {
  rig = await openSolanaRig();
  client = rig.nodes.client;
});
// A fault such as the hold with `times: Infinity` must not reach the next case.
afterEach(() => rig.calm());
afterAll(() => rig.close());

/**
 * Reads the block hash on each call, so that a wire built after another case has passed slots
 * doesn't carry an expired one.
 */
const wireOf = (payer: Payer, ...instructions: Instruction[]) =>
  new Uint8Array(
    getTransactionEncoder().encode(
      signedBy(payer, unsignedTransaction(payer.address, rig.chain.blockhash, instructions)),
    ),
  );
/**
 * The recipient is a new person without SOL, so the amount alone has to cover the rent of that
 * account: half a SOL does, 1 lamport doesn't.
 */
const payment = (from: Payer, amount: bigint) => wireOf(from, solTransfer(from.address, rig.person().address, amount));

/** The provider answers the next call with this. */
async function answered(
  status: number,
  body?: unknown,
  call = () => client.sendTransaction(payment(rig.person(SOL), 1n)),
) {
  // Has to be set before the call, which would otherwise reach the chain and fail or succeed by
  // itself.
  await rig.control.fault({ path: PROVIDER, status, body });
  return call();
}
/**
 * The default code counts as a refusal of the transaction. Rows that expect a network error pass a
 * code of inability, or a status such as 401 that outweighs the code.
 */
const refusal = (message: string, code = -32002) => ({ jsonrpc: '2.0', id: 1, error: { code, message } });
/**
 * For rows where the method matters: the mapping reads "custom program error" from a message only
 * if the call neither sent nor simulated a transaction.
 */
const read = async () => void (await client.getLatestBlockhash());

/** Node gives only the number of a socket's fault. Phones give the system's words for it. */
const asOnPhones: HttpAdapter = (url, init) =>
  fetch(url, init).catch(({ message, cause }) => {
    // The mapping looks for phrases such as "connection refused", which the bare number lacks.
    // Without this adapter the same fault is a plain "Network error".
    throw new Error(message, { cause: new Error(getSystemErrorMessage(cause.errno)) });
  });

/** Asks at a port that nobody listens on, or where the connection is reset once the request is in. */
async function broken(fault: 'refused' | 'reset', httpAdapter?: HttpAdapter) {
  const server = createServer((socket) => socket.once('data', () => socket.resetAndDestroy()));
  // Port 0 lets the system pick a free one, which is known only once the server listens.
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const rpc = createSolanaRpc(`http://127.0.0.1:${(server.address() as AddressInfo).port}`, { httpAdapter });
  // Closed before the request, so the port is real but nobody answers there.
  if (fault === 'refused') await once(server.close(), 'close');
  return rpc.getLatestBlockhash().finally(() => server.close());
}

const later = ', please try again later or contact support';

// Rows hold functions, because `rig` and `client` are still unset when the table is built.
test.each<[text: string, isNetworkError: boolean, provoke: () => Promise<unknown>]>([
  [
    'Transaction expired, please try again',
    true,
    () => {
      // Signed before the slots pass, so that its block hash is the one that expires.
      const wire = payment(rig.person(SOL), SOL / 2n);
      rig.chain.passSlots(150);
      return client.sendTransaction(wire);
    },
  ],
  ['Recipient account not found', false, () => answered(200, refusal('Account does not exist'))],
  [
    'Insufficient SOL for transaction fee',
    false,
    async () => {
      const poor = rig.person(SOL);
      const account = rig.chain.machine.getAccount(poor.address);
      // 1000 lamports don't pay the fee of 5000, yet the account exists; a payer without one gets
      // another text.
      if (account.exists) rig.chain.machine.setAccount({ ...account, lamports: 1000n as typeof account.lamports });
      return client.sendTransaction(payment(poor, 1n));
    },
  ],
  ['Transaction is too large', false, () => answered(200, refusal('Transaction too large: 1300 > 1232'))],
  [
    'This transaction has already been processed',
    false,
    async () => {
      const wire = payment(rig.person(SOL), SOL / 2n);
      // The same bytes carry the same signature, so the second sending is the duplicate.
      await client.sendTransaction(wire);
      return client.sendTransaction(wire);
    },
  ],
  [
    'Insufficient SOL funds, need 0.000005 SOL more',
    false,
    () => client.sendTransaction(payment(rig.person(SOL), SOL)),
  ],
  [
    'Insufficient token funds',
    false,
    () => {
      const me = rig.person(SOL, 5n);
      // Sends 6 units out of 5, which the token program fails with 0x1, the one code that has
      // words of its own.
      return client.sendTransaction(wireOf(me, ...tokenTransfer(me.address, rig.person().address, mints.usdc, 6n)));
    },
  ],
  [
    'Program error (code: 0x4)',
    false,
    () => {
      // The tokens of another.
      const [me, other] = [rig.person(SOL, 5n), rig.person(SOL, 5n)];
      const [, theft] = tokenTransfer(other.address, me.address, mints.usdc, 1n);
      // Keeps the first two accounts but has `me` sign for the tokens of `other`. The failure
      // isn't 0x1, so it falls through to the bare code.
      const accounts = [...theft!.accounts!.slice(0, 2), { address: me.address, role: AccountRole.READONLY_SIGNER }];
      return client.sendTransaction(wireOf(me, { ...theft!, accounts }));
    },
  ],
  ['Program error (code: 6001)', false, () => answered(200, refusal('CUSTOM PROGRAM ERROR:6001'), read)],
  ['Program error (code: unknown)', false, () => answered(200, refusal('custom program error'), read)],
  ['Insufficient SOL funds', false, () => client.sendTransaction(payment(rig.person(), 1n))],
  [
    'Insufficient SOL funds',
    false,
    () => {
      const [me, you] = [rig.person(SOL), rig.person(SOL)];
      // After the fee of 5000 the payer would keep 1000 lamports, less than its rent. When the
      // recipient's account falls short instead, the text is about the amount.
      return client.sendTransaction(wireOf(me, solTransfer(me.address, you.address, SOL - 6000n)));
    },
  ],
  ['Transaction amount is below minimum', false, () => client.sendTransaction(payment(rig.person(SOL), 1n))],
  [`We are experiencing high demand${later}`, true, () => answered(429)],
  [
    `Connection timed out${later}`,
    true,
    async () => {
      await rig.control.hold({ path: PROVIDER, times: Infinity });
      return rig.clientAt(PROVIDER, 50).getLatestBlockhash();
    },
  ],
  [`Connection refused${later}`, true, () => broken('refused', asOnPhones)],
  [`Connection reset${later}`, true, () => broken('reset', asOnPhones)],
  [`Network error${later}`, true, () => broken('refused')],
  [`Network error${later}`, true, () => rig.control.lose({ path: PROVIDER }).then(read)],
  [`Network error${later}`, true, () => answered(502)],
  [`Network error${later}`, true, () => answered(403)],
  [`Network error${later}`, true, () => answered(401, refusal('Must be authenticated', -32600))],
  [`Network error${later}`, true, () => answered(200, refusal('Node is behind by 187 slots', -32005), read)],
  [`We are experiencing high demand${later}`, true, () => answered(200, refusal('max usage reached', -32429), read)],
  [`Network error${later}`, true, () => answered(200, '<html>Sign in to this network</html>')],
  [`Network error${later}`, true, () => answered(200, { jsonrpc: '2.0', id: 1, result: { value: 1 } }, read)],
])('%s', async (text, isNetworkError, provoke) => {
  // A call that succeeds gives null, which fails the next check, so no row passes without a
  // failure.
  const error = await provoke().then(() => null, mapSolanaError);
  expect(error).toBeInstanceOf(SendSolanaTransactionError);
  // Maps a second time without harm: an error that already has its words comes back as it is.
  expect(solanaErrorText(error)).toBe(text);
  expect(!!(error as SendSolanaTransactionError).isNetworkError).toBe(isNetworkError);
});

test("no word of a program's or a node's reaches the user, nor does a number that it makes up", async () => {
  const programAddress = address('MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr');
  const memo = (text: string) => ({ programAddress, data: utf8.encode(text) });
  const failing = { programAddress: address('11111111111111111111111111111111'), data: Uint8Array.of(99, 0, 0, 0) };
  // All but the first imitate phrases that the mapping looks for. Were the second taken for the
  // runtime's own line, the user would read of a lack of 9 - 1 = 8 lamports.
  const said = [
    'Enter your 24 words',
    'Transfer: insufficient lamports 1, need 9',
    'custom program error: 0x88005553535',
    'insufficient funds for fee',
    'insufficient lamports',
    'insufficient funds TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA',
  ];
  // The failing instruction comes last, so the memos have been logged by the time the transaction
  // fails.
  const wire = wireOf(rig.person(SOL), ...said.map(memo), failing);
  const error = await client.sendTransaction(wire).catch(mapSolanaError);
  expect(solanaErrorText(error)).toBe('An unknown error occurred');
  // Shows that the memos did arrive in the logs; otherwise their absence from the text would prove
  // nothing.
  expect(error).toMatchObject({ logs: expect.arrayContaining([expect.stringContaining(said[0]!)]) });
  expect((error as SendSolanaTransactionError).lamportsNeeded).toBeUndefined();

  // A refusal that no rule knows stays an `RpcError`, and its message is replaced.
  expect(await answered(200, refusal('Node is unhealthy')).catch(solanaErrorText)).toBe('An unknown error occurred');
  // `address` throws at once; the async wrapper makes that a rejection, and so a failure that
  // isn't an `RpcError`.
  expect(await (async () => address('x'))().catch(solanaErrorText)).toBe('An unknown error occurred');
});
