import { sha256 } from '@noble/hashes/sha2.js';
import { base58 } from '@scure/base';
import {
  AccountRole,
  type Address,
  createNoopSigner,
  type Instruction,
  isSignerRole,
  isWritableRole,
} from '@solana/kit';
import * as system from '@solana-program/system';
import * as token from '@solana-program/token';
import { describe, expect, test } from 'vitest';
import { utf8 } from '@/ton/bytes';
import { TOKEN_2022_PROGRAM } from '../tokenAccounts';
import { type InstructionFields, instructionFields } from './instructionFields';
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

const solTransfer = raw(system.getTransferSolInstruction({ source: signer, destination: other, amount: 5000 }));
const creation = raw(
  system.getCreateAccountInstruction({
    payer: signer,
    newAccount: createNoopSigner(other),
    lamports: MOST,
    space: 165,
    programAddress: mint,
  }),
);
const tokens = { source, destination: other, authority: signer, amount: MOST };
const tokenTransfer = raw(token.getTransferInstruction(tokens));
const checkedTransfer = raw(token.getTransferCheckedInstruction({ ...tokens, mint, decimals: 6 }));
const tokenAccount = raw(
  token.getCreateAssociatedTokenIdempotentInstruction({ payer: signer, ata: source, owner: other, mint }),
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
    'unknown',
    raw(
      token.getRecoverNestedAssociatedTokenInstruction({
        nestedAssociatedAccountAddress: source,
        nestedTokenMintAddress: mint,
        destinationAssociatedAccountAddress: other,
        ownerAssociatedAccountAddress: other,
        ownerTokenMintAddress: mint,
        walletAddress: signer,
      }),
    ),
    'Associated Token Program operation',
    nothing,
  ],
  [
    'system-instruction-4',
    raw(system.getAdvanceNonceAccountInstruction({ nonceAccount: source, nonceAuthority: signer })),
    'Unknown System Program instruction',
    nothing,
  ],
  ['instruction-5', raw(token.getRevokeInstruction({ source, owner: signer })), 'Token Program operation', nothing],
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

const authority = { owned: source, owner: signer, authorityType: token.AuthorityType.AccountOwner };
const spent = { account: source, mint, authority: signer, amount: 7, decimals: 6 };
const approval = { source, mint, delegate: other, owner: signer, amount: MOST, decimals: 6 };
const account = { payer: signer, newAccount: other, lamports: 7, space: 165, programAddress: mint };
const seeded = { base: me, seed: 'café', amount: 7 };
const owned = { base: me, baseAccount: signer, seed: 'café', programAddress: other };
const nonce = { nonceAccount: source, nonceAuthority: other };
const released = { source, destination: other, authority: signer };

test.each<[name: string, action: string | undefined, Instruction, fields: Partial<InstructionFields>]>([
  [
    'system-instruction-1',
    'changeOwner',
    system.getAssignInstruction({ account: signer, programAddress: other }),
    { from: me, to: other, takes: 'lamports', isNative: true },
  ],
  [
    'system-instruction-3',
    'createAccount',
    system.getCreateAccountWithSeedInstruction({ ...account, ...seeded }),
    { from: me, to: other, validAmount: 7n, isNative: true },
  ],
  [
    'system-instruction-5',
    'systemTransfer',
    system.getWithdrawNonceAccountInstruction({
      ...nonce,
      nonceAuthority: signer,
      recipientAccount: other,
      withdrawAmount: 7,
    }),
    { from: source, to: other, validAmount: 7n, isNative: true },
  ],
  [
    'system-instruction-6',
    'changeOwner',
    system.getInitializeNonceAccountInstruction(nonce),
    { from: source, to: other, takes: 'lamports', isNative: true },
  ],
  [
    'system-instruction-7',
    'changeOwner',
    system.getAuthorizeNonceAccountInstruction({ ...nonce, nonceAuthority: signer, newNonceAuthority: other }),
    { from: source, to: other, takes: 'lamports', isNative: true },
  ],
  [
    'system-instruction-8',
    undefined,
    system.getAllocateInstruction({ newAccount: signer, space: 80 }),
    { from: me, to: null, takes: 'lamports', isNative: true },
  ],
  [
    'system-instruction-9',
    'changeOwner',
    system.getAllocateWithSeedInstruction({ ...owned, newAccount: source, space: 8 }),
    { from: source, to: other, takes: 'lamports', isNative: true },
  ],
  [
    'system-instruction-10',
    'changeOwner',
    system.getAssignWithSeedInstruction({ ...owned, account: source }),
    { from: source, to: other, takes: 'lamports', isNative: true },
  ],
  [
    'system-instruction-11',
    'systemTransfer',
    system.getTransferSolWithSeedInstruction({
      source,
      baseAccount: signer,
      destination: other,
      amount: 7,
      fromSeed: 'café',
      fromOwner: mint,
    }),
    { from: source, to: other, validAmount: 7n, isNative: true },
  ],
  ['instruction-4', 'approve', token.getApproveInstruction(approval), { from: source, to: other, validAmount: MOST }],
  [
    'instruction-13',
    'approve',
    token.getApproveCheckedInstruction(approval),
    { from: source, to: other, mint, validAmount: MOST },
  ],
  [
    'instruction-6',
    'changeOwner',
    token.getSetAuthorityInstruction({ ...authority, newAuthority: other }),
    { from: source, to: other, takes: 'tokens', isNative: false },
  ],
  [
    'instruction-6',
    'changeOwner',
    token.getSetAuthorityInstruction({ ...authority, newAuthority: null }),
    { from: source, to: null, takes: 'tokens', isNative: false },
  ],
  ['instruction-8', 'burn', token.getBurnInstruction(spent), { from: source, to: null, mint, validAmount: 7n }],
  ['instruction-15', 'burn', token.getBurnCheckedInstruction(spent), { from: source, to: null, mint, validAmount: 7n }],
  [
    'instruction-9',
    'closeAccount',
    token.getCloseAccountInstruction({ account: source, destination: other, owner: signer }),
    { from: source, to: other, takes: 'lamports', isNative: true },
  ],
  [
    'instruction-38',
    'systemTransfer',
    token.getWithdrawExcessLamportsInstruction(released),
    { from: source, to: other, takes: 'excess', isNative: true },
  ],
  [
    'instruction-45',
    'systemTransfer',
    token.getUnwrapLamportsInstruction({ ...released, amount: 7 }),
    { from: source, to: other, validAmount: 7n, takes: null, isNative: true },
  ],
  [
    'instruction-45',
    'systemTransfer',
    token.getUnwrapLamportsInstruction(released),
    { from: source, to: other, validAmount: null, takes: 'excess', isNative: true },
  ],
])('names who gets what by %s, %s (%#)', (name, action, instruction, fields) => {
  const parsed = JSON.parse(JSON.stringify(parse(raw(instruction))));
  expect(parsed).toMatchObject(action ? { name, action } : { name });
  expect(instructionFields(parsed)).toMatchObject(fields);
});

test('an account that may hold SOL is created, and all of that goes to its new owner', () => {
  const parseAll = (input: { payer?: typeof signer; lamports?: number }) =>
    parseTransactionInstructions(
      [
        raw(
          system.getCreateAccountAllowPrefundInstruction({
            ...input,
            newAccount: createNoopSigner(other),
            space: 0,
            programAddress: mint,
          }),
        ),
      ],
      cardProgram,
    ).map((parsed) => [parsed.name, instructionFields(parsed)]);
  const assigned = (takes: string) => [
    'system-instruction-1',
    expect.objectContaining({ from: other, to: mint, takes }),
  ];
  expect(parseAll({ payer: signer, lamports: 7 })).toEqual([
    ['system-instruction-13', expect.objectContaining({ from: me, to: other, validAmount: 7n, isNative: true })],
    assigned('all'),
  ]);
  expect(parseAll({})).toEqual([assigned('lamports')]);
});

test('what an account gets in the same transaction is taken with the rest', () => {
  const [account, destination, owner] = [source, other, signer];
  const close = token.getCloseAccountInstruction({ account, destination, owner });
  const wrapped = system.getTransferSolInstruction({ source: signer, destination: account, amount: 1_900_000_000 });
  const synced = token.getSyncNativeInstruction({ account });
  const taken = (...instructions: Instruction[]) =>
    parseTransactionInstructions(instructions.map(raw), cardProgram).flatMap(
      (one) => instructionFields(one).takes ?? [],
    );
  expect(taken(wrapped, close)).toEqual(['all']);
  expect(taken(token.getSetAuthorityInstruction({ ...authority, newAuthority: other }), synced)).toEqual(['all']);
  const paid = system.getTransferSolInstruction({ source: signer, destination: other, amount: 7 });
  const assigned = system.getAssignInstruction({ account: signer, programAddress: other });
  expect(taken(paid, token.getTransferInstruction(tokens), close, assigned)).toEqual(['lamports', 'lamports']);
});

describe('what a transaction says of a token account holds from there on', () => {
  const creation = { newAccount: createNoopSigner(source), space: 165, programAddress: token.TOKEN_PROGRAM_ADDRESS };
  const created = system.getCreateAccountInstruction({ ...creation, payer: signer, lamports: 7 });
  const createdThere = system.getCreateAccountAllowPrefundInstruction({ ...creation, payer: signer, lamports: 7 });
  const theirs = token.getInitializeAccount3Instruction({ account: source, mint, owner: other });
  const mine = token.getInitializeAccountInstruction({ account: source, mint, owner: me });
  const associated = (ata: Address, owner: Address) =>
    token.getCreateAssociatedTokenIdempotentInstruction({ payer: signer, ata, owner, mint });
  const paid = token.getTransferInstruction({ ...tokens, source: other, destination: source });
  const spent = token.getTransferInstruction(tokens);
  const given = token.getSetAuthorityInstruction({ ...authority, newAuthority: other });
  const closed = token.getCloseAccountInstruction({ account: source, destination: me, owner: signer });
  const unknown = (role: AccountRole) => ({
    programAddress: mint,
    accounts: [
      { address: source, role: AccountRole.WRITABLE },
      { address: me, role },
    ],
  });
  const parseAll = (instructions: Instruction[]) =>
    parseTransactionInstructions(instructions.map(raw), cardProgram).map(instructionFields);

  test.each<[string, Instruction[], holders: (string | null | undefined)[]]>([
    ['made for them', [paid, created, theirs, paid], [undefined, other, other, other]],
    ['made where SOL lies', [createdThere, mine, paid], [me, null, me, me]],
    ['named too late', [created, paid, theirs], [null, undefined, other]],
    ["named as another's owner", [created, associated(other, source)], [null, source]],
    ['given away', [given, paid, associated(source, me), paid], [null, null, null, null]],
    ['closed', [mine, closed, paid, associated(source, other), paid], [me, undefined, null, other, other]],
    ['used', [mine, unknown(AccountRole.READONLY), paid], [me, undefined, me]],
    ['used with a signature', [mine, unknown(AccountRole.READONLY_SIGNER), paid], [me, undefined, null]],
    ['allowed to take', [mine, token.getApproveInstruction({ ...approval, delegate: source })], [me, null]],
  ])('whose it is, %s', (_, instructions, holders) => {
    expect(parseAll(instructions).map(({ holder }) => holder)).toEqual(holders);
  });

  test('which token it holds', () => {
    const fields = parseAll([spent, theirs, spent, given, spent, closed, spent]);
    expect(fields.map((one) => one.mint)).toEqual([null, mint, mint, mint, mint, mint, null]);
  });
});

test("Token-2022's own transfer says as much as the one that names its mint", () => {
  const data = Uint8Array.from([26, 1, ...checkedTransfer.data.slice(1), 9, 0, 0, 0, 0, 0, 0, 0]);
  const parsed = parse({ ...checkedTransfer, programId: TOKEN_2022_PROGRAM, data });
  expect([parsed.name, instructionFields(parsed)]).toMatchObject([
    'instruction-12',
    { from: source, to: other, mint, validAmount: MOST },
  ]);
});

test('each entry of a batch is an instruction of its own, and all are there or none', () => {
  const entries = [token.getTransferInstruction(tokens), token.getApproveInstruction(approval)];
  const batch = raw(token.getBatchInstruction(entries));
  const parseAll = (instruction: RawInstruction) => parseTransactionInstructions([instruction], cardProgram);
  expect(parseAll(batch)).toEqual(entries.map((entry) => parse(raw(entry))));

  for (const length of batch.data.keys()) {
    // Where the first entry ends, the batch is whole.
    if (length === 3 + tokenTransfer.data.length) continue;
    expect(() => parseAll({ ...batch, data: batch.data.slice(0, length) })).toThrow();
  }
  expect(() => parseAll({ ...batch, keys: batch.keys.slice(0, -1) })).toThrow();
  const nested = Uint8Array.of(255, batch.keys.length, batch.data.length, ...batch.data);
  expect(() => parseAll({ ...batch, data: nested })).toThrow();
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
  ['depositCard', [seeds, u64(25)], { from: key(10), to: key(15), card: key(14), mint: key(12), validAmount: 25n }],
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
  expect(instructionFields(cut)).toMatchObject({ ...nothing, isNuvelaOp: true, card: key(14) });
});
