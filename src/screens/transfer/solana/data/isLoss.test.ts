/*
 * Checks which instructions `isLoss` counts as a loss for the wallet `me`. Each case goes the way
 * of a real request: its one instruction is put into an unsigned transaction, encoded as base64
 * and parsed by `paramsToTransfer`. So the parser's names, actions and signers are tested along
 * with the rule itself.
 */
import { AccountRole, createNoopSigner, getTransactionEncoder, type Instruction } from '@solana/kit';
import { getAdvanceNonceAccountInstruction } from '@solana-program/system';
import { getApproveInstruction, getCloseAccountInstruction } from '@solana-program/token';
import { expect, test } from 'vitest';
import { toBase64 } from '@/ton/bytes';
import { payerNamed, solTransfer, unsignedTransaction } from '../../../../../localnet/solana/payers';
import { mints, tokenAccountOf } from '../../../../../localnet/solana/tokens';
import { isLoss } from './isLoss';
import { type InstructionsTransfer, paramsToTransfer } from './paramsToTransfer';

const [me, other] = [payerNamed('me').address, payerNamed('other').address];
const owner = createNoopSigner(me);
const account = tokenAccountOf(me, mints.usdc);

// The approval is for 0 units and still counts, since the right itself is the loss. Closing an
// account depends only on who gets its SOL. The last two cases call the same program and differ in
// the wallet's signature: with it, an instruction nobody can read might do anything in the
// wallet's name. Advancing a nonce needs that signature too, but takes nothing.
test.each<[string, boolean, Instruction]>([
  ['a payment', true, solTransfer(me, other, 1n)],
  ['income', false, solTransfer(other, me, 5n)],
  ['a right', true, getApproveInstruction({ source: account, delegate: other, owner, amount: 0 })],
  ['an account', true, getCloseAccountInstruction({ account, destination: other, owner })],
  ['an account whose SOL comes back', false, getCloseAccountInstruction({ account, destination: me, owner })],
  ['a durable nonce', false, getAdvanceNonceAccountInstruction({ nonceAccount: account, nonceAuthority: owner })],
  [
    'a kind that the System program may get one day',
    true,
    { ...solTransfer(me, other, 1n), data: Uint8Array.of(14, 0, 0, 0) },
  ],
  ['what nobody can tell', false, { programAddress: mints.usdy }],
  [
    "what nobody can tell, with the wallet's signature",
    true,
    { programAddress: mints.usdy, accounts: [{ address: me, role: AccountRole.READONLY_SIGNER }] },
  ],
])('%s', async (_, expected, instruction) => {
  // The encoder's bytes are typed as read-only, hence the copy below.
  const bill = getTransactionEncoder().encode(unsignedTransaction(me, mints.usdc, [instruction]));
  const transaction = toBase64(new Uint8Array(bill));
  const { instructions } = (await paramsToTransfer({ type: 'transaction', transaction })) as InstructionsTransfer;
  expect(isLoss(instructions[0]!, me)).toBe(expected);
});
