import { sha256 } from '@noble/hashes/sha2.js';
import { base58 } from '@scure/base';
import { type Address, createNoopSigner, type Instruction, isSignerRole, isWritableRole } from '@solana/kit';
import { getAssignInstruction, getCreateAccountInstruction, getTransferSolInstruction } from '@solana-program/system';
import {
  getApproveInstruction,
  getCreateAssociatedTokenIdempotentInstruction,
  getTransferCheckedInstruction,
  getTransferInstruction,
} from '@solana-program/token';
import { expect, test } from 'vitest';
import { utf8 } from '@/ton/bytes';
import { instructionFields } from './instructionFields';
import { nuvelaIdl } from './nuvelaIdl';
import { parseTransactionInstructions, type RawInstruction } from './parseInstructions';

const key = (byte: number) => base58.encode(new Uint8Array(32).fill(byte)) as Address;
const [me, other, mint, source, cardProgram] = [1, 2, 3, 4, 5].map(key) as [
  Address,
  Address,
  Address,
  Address,
  Address,
];
const signer = createNoopSigner(me);
const MOST = 2n ** 64n - 1n;

const raw = ({ programAddress, accounts = [], data = new Uint8Array() }: Instruction): RawInstruction => ({
  programId: programAddress,
  keys: accounts.map(({ address, role }) => ({
    pubkey: address,
    isSigner: isSignerRole(role),
    isWritable: isWritableRole(role),
  })),
  data: Uint8Array.from(data),
});
const parse = (instruction: RawInstruction) => parseTransactionInstructions([instruction], cardProgram)[0]!;

const solTransfer = raw(getTransferSolInstruction({ source: signer, destination: other, amount: 5000 }));
const creation = raw(
  getCreateAccountInstruction({
    payer: signer,
    newAccount: createNoopSigner(other),
    lamports: MOST,
    space: 165,
    programAddress: mint,
  }),
);
const tokens = { source, destination: other, authority: signer, amount: MOST };
const tokenTransfer = raw(getTransferInstruction(tokens));
const checkedTransfer = raw(getTransferCheckedInstruction({ ...tokens, mint, decimals: 6 }));
const tokenAccount = raw(
  getCreateAssociatedTokenIdempotentInstruction({ payer: signer, ata: source, owner: other, mint }),
);
const nothing = { from: null, to: null, validAmount: null };

test.each([
  [
    'systemTransfer',
    solTransfer,
    'Transfer 0.000005 SOL from 4vJ9...kLKi to 8qbH...VfeR',
    { from: me, to: other, validAmount: 5000n, isNative: true },
  ],
  [
    'createAccount',
    creation,
    'Create account with 18446744073.709551615 SOL and 165 bytes of space',
    { from: me, to: other, validAmount: MOST, isNative: true },
  ],
  [
    'tokenTransfer',
    tokenTransfer,
    `Transfer ${MOST} tokens from GgBa...zLHq to 8qbH...VfeR`,
    { from: source, to: other, mint: null, validAmount: MOST, isNative: false },
  ],
  ['instruction-12', checkedTransfer, 'Token Program operation', { from: source, to: other, mint, validAmount: MOST }],
  [
    'createAssociatedTokenAccount',
    tokenAccount,
    'Create associated token account for mint CktR...Ezy8',
    { from: me, to: source, mint },
  ],
  ['unknown', { ...tokenAccount, keys: tokenAccount.keys.slice(0, 3) }, 'Associated Token Program operation', nothing],
  [
    'system-instruction-1',
    raw(getAssignInstruction({ account: signer, programAddress: other })),
    'Unknown System Program instruction',
    nothing,
  ],
  [
    'instruction-4',
    raw(getApproveInstruction({ source, delegate: other, owner: signer, amount: 1 })),
    'Token Program operation',
    nothing,
  ],
  ['unknown', { ...solTransfer, programId: other }, 'Unknown instruction for program 8qbH...VfeR', nothing],
  [
    'unknown',
    { ...solTransfer, programId: cardProgram },
    'Unknown Nuvela instruction',
    { ...nothing, isNuvelaOp: false },
  ],
])('reads %s (%#)', (name, instruction, description, fields) => {
  const parsed = parse(instruction);
  expect(parsed).toMatchObject({ name, description, programId: instruction.programId });
  expect(instructionFields(JSON.parse(JSON.stringify(parsed)))).toMatchObject(fields);
});

test('refuses a transfer that lacks a byte or an account', () => {
  for (const whole of [solTransfer, creation, tokenTransfer, checkedTransfer]) {
    expect(() => parse({ ...whole, data: whole.data.slice(0, -1) })).toThrow('ends too early');
    expect(() => parse({ ...whole, keys: whole.keys.slice(0, -1) })).toThrow('lacks its account');
  }
});

const discriminatorOf = (name: string) =>
  [...sha256(utf8.encode(`global:${name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`)}`))].slice(0, 8);

/** The accounts are `key(10)`, `key(11)` and so on. */
const cardInstruction = (name: string, ...args: number[][]): RawInstruction => ({
  programId: cardProgram,
  keys: Array.from({ length: 14 }, (_, index) => ({ pubkey: key(10 + index), isSigner: false, isWritable: false })),
  data: Uint8Array.from([...discriminatorOf(name), ...args.flat()]),
});
const zeros = (count: number) => Array<number>(count).fill(0);
const seeds = zeros(64);
const u64 = (byte: number) => [byte, ...zeros(7)];

test('knows all instructions of the card program by the hash of their name', () => {
  expect(nuvelaIdl.instructions).toHaveLength(23);
  for (const { name } of nuvelaIdl.instructions) {
    const parsed = parse(cardInstruction(name, zeros(120)));
    expect(parsed).toMatchObject({ name, args: expect.any(Array) });
    expect(instructionFields(parsed)).toMatchObject({ isNuvelaOp: true, to: expect.any(String) });
  }
});

test.each([
  ['account', nuvelaIdl.accounts],
  ['event', nuvelaIdl.events],
])('knows each %s by the hash of its name', (kind, all) => {
  for (const [name, discriminator] of Object.entries(all)) {
    expect([...sha256(utf8.encode(`${kind}:${name[0]!.toUpperCase()}${name.slice(1)}`))].slice(0, 8)).toEqual(
      discriminator,
    );
  }
});

test.each([
  ['depositCard', [seeds, u64(25)], { from: key(10), to: key(15), mint: key(12), validAmount: 25n }],
  [
    'updateCardLimits',
    [seeds, u64(1), u64(0), u64(3), zeros(4)],
    { to: key(14), limits: { onetime: 1n, daily: 0n, monthly: 3n } },
  ],
  [
    'executeWithdrawal',
    [seeds, [7, 0, 0, 0], u64(9)],
    { from: key(17), to: key(18), withdrawalSeqno: '7', feeAmount: '9' },
  ],
  ['issueCard', [seeds, zeros(4)], { from: key(10), to: key(11), mint: key(13), validAmount: null }],
])('picks the fields of %s', (name, args, fields) => {
  expect(instructionFields(parse(cardInstruction(name, ...args)))).toMatchObject(fields);
});

test('reads signed numbers, and names a card instruction whose arguments are cut short', () => {
  const { args } = parse(cardInstruction('issueCard', seeds, [0xfe, 0xff, 0xff, 0xff]));
  expect(args).toContainEqual({ name: 'tzOffset', type: 'i32', data: '-2' });

  const cut = parse(cardInstruction('depositCard', [1, 2, 3]));
  expect(cut).toMatchObject({ name: 'depositCard', rawArgs: 'AQID', description: 'Nuvela depositCard operation' });
  expect(cut.accounts?.[5]).toMatchObject({ name: 'cardTokenAccount', isWritable: true });
  expect(cut.accounts?.[7]).toMatchObject({ name: 'account_7', isWritable: false });
  expect(instructionFields(cut)).toMatchObject({ ...nothing, isNuvelaOp: true });
});
