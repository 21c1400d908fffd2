/*
 * Checks whose token account a payment is said to go to, with a local chain in place of real
 * nodes. The chain is filled once and shared by the cases, which only read from it. Each case
 * encodes a signed transaction, has it parsed as a request, and renders the hook for one of its
 * instructions. The hook's queries go through the stubbed fetch to the local RPC route, and the
 * holder is compared once everything has been read.
 */
import { createNoopSigner, getTransactionEncoder, type Instruction } from '@solana/kit';
import { getCreateAccountInstruction } from '@solana-program/system';
import {
  AuthorityType,
  getInitializeAccount3Instruction,
  getSetAuthorityInstruction,
  getTransferInstruction,
  TOKEN_PROGRAM_ADDRESS,
} from '@solana-program/token';
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, renderHook } from '@testing-library/react';
import { createElement, type ReactNode } from 'react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { queryClient } from '@/sync/cache/queryClient';
import { toBase64 } from '@/ton/bytes';
import {
  minting,
  type Payer,
  payerNamed,
  signedBy,
  solTransfer,
  treasury,
  unsignedTransaction,
} from '../../../../../localnet/solana/payers';
import { solanaRpc } from '../../../../../localnet/solana/rpc';
import { solanaChain } from '../../../../../localnet/solana/SolanaChain';
import { mints, tokenAccountOf } from '../../../../../localnet/solana/tokens';
import { type InstructionsTransfer, paramsToTransfer } from './paramsToTransfer';
import { useSolanaTransferInstruction } from './useSolanaTransferInstruction';

/**
 * The setup opens no token account for the last one, so only a transaction under test can make it.
 */
const people = ['me', 'shop', 'till', 'shared', 'future'].map(payerNamed) as [Payer, Payer, Payer, Payer, Payer];
const [me, shop, till, shared, future] = people;
/**
 * The associated USDC accounts of the payer and the shop. A payment goes to the second unless told
 * otherwise.
 */
const [source, usual] = [tokenAccountOf(me.address, mints.usdc), tokenAccountOf(shop.address, mints.usdc)];

/** A token account at a key of its own. */
const opening = (payer: Payer, { address }: Payer): Instruction[] => [
  getCreateAccountInstruction({
    payer: createNoopSigner(payer.address),
    newAccount: createNoopSigner(address),
    lamports: 2_100_000,
    space: 165,
    programAddress: TOKEN_PROGRAM_ADDRESS,
  }),
  getInitializeAccount3Instruction({ account: address, mint: mints.usdc, owner: shop.address }),
];
/**
 * With the six decimals of USDC this is 25, out of the 125 that the setup mints for the payer.
 */
const payment = (destination = usual) =>
  getTransferInstruction({ source, destination, authority: createNoopSigner(me.address), amount: 25_000_000 });

/** By all who have to. */
const signed = (payer: Payer, blockhash: string, steps: Instruction[]) => {
  // The unsigned transaction lists an entry for each signer it needs, so those who have none are
  // passed over. Each signature is added to the result of the one before: opening the till's
  // account for the shop takes the shop's and then the till's.
  const bill = unsignedTransaction(payer.address, blockhash, steps);
  return people.filter(({ address }) => address in bill.signatures).reduce((bill, one) => signedBy(one, bill), bill);
};

/**
 * The clock stands still. The chain and the RPC route get this same object, so the route can
 * answer from what the setup has done.
 */
const world = { now: () => 1_800_000_000, state: new Map() } as never;
const answerOf = solanaRpc.routes['POST /solana-rpc/provider/:cluster/'];

beforeAll(() => {
  const parameters = { cluster: 'mainnet' };
  // Any request is answered here, whatever its host, as a call for mainnet. The handler runs in
  // the same process, without a server, and gets the body parsed from JSON.
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    const [query, state] = [new URL(url).searchParams, solanaRpc.state()];
    return Response.json(answerOf({ world, state, parameters, query, body: JSON.parse(`${body}`) } as never));
  });
  const chain = solanaChain(world);
  // The shop needs lamports first, since it pays for the two accounts opened below: 2,100,000
  // each, so 4,200,000 of the 1,000,000,000 it gets, besides the fees.
  chain.act(treasury, solTransfer(treasury.address, shop.address, 1_000_000_000n));
  for (const { address } of [me, shop]) chain.act(treasury, ...minting(address, mints.usdc, 125_000_000n));
  // A new account has to sign its own creation beside the payer, hence the gathering of
  // signatures.
  for (const account of [till, shared]) chain.execute(signed(shop, chain.blockhash, opening(shop, account)));
  // The shop still owns this account, but the till may now close it. Such an account names no
  // holder, as its address could later belong to somebody else.
  chain.act(
    shop,
    getSetAuthorityInstruction({
      owned: shared.address,
      owner: createNoopSigner(shop.address),
      authorityType: AuthorityType.CloseAccount,
      newAuthority: till.address,
    }),
  );
});
// The query client outlives a case. With its answers kept, the next one could find the accounts
// already read on its first render.
afterEach(() => {
  cleanup();
  queryClient.clear();
});

// The last value is the payment's place among the instructions. Opening an account takes two, at 0
// and 1, so a payment after them is at 2.
test.each<[string, Payer | undefined, Instruction[], paid?: number]>([
  ['an associated account', shop, [payment()]],
  ['another one', shop, [payment(till.address)]],
  ['one that somebody else may close, and make anew', undefined, [payment(shared.address)]],
  ['one that the transaction makes before', shop, [...opening(me, future), payment(future.address)], 2],
  ['one that the transaction makes after', undefined, [payment(future.address), ...opening(me, future)]],
  ['a wallet', undefined, [solTransfer(me.address, shop.address, 1n)]],
])('whose account a payment goes to: %s', async (_, expected, instructions, paid = 0) => {
  // The mint's address serves as block hash, because encoding only asks for 32 bytes in Base58.
  // This transaction is read and never executed.
  const transaction = toBase64(new Uint8Array(getTransactionEncoder().encode(signed(me, mints.usdc, instructions))));
  const request = (await paramsToTransfer({ type: 'transaction', transaction })) as InstructionsTransfer;
  const record = request.instructions[paid]!;
  const wrapper = ({ children }: { children: ReactNode }) =>
    createElement(QueryClientProvider, { client: queryClient }, children);
  const { result } = renderHook(() => useSolanaTransferInstruction(record, me.address), { wrapper });
  // The holder is undefined both before reading and when it is uncertain. Waiting for the change
  // from unread to read keeps the second from passing too early.
  expect(result.current.isRead).toBe(false);
  await vi.waitFor(() => expect(result.current.isRead).toBe(true));
  expect(result.current.holder).toBe(expected?.address);
});
