/*
 * Makes key pairs into payers and builds, compiles and signs their transactions. The instruction
 * builders name signers by address alone, `unsignedTransaction` compiles the instructions into
 * message bytes, and `signedBy` then adds real signatures over those bytes. Signing comes last,
 * because a later change to the message would make the signatures invalid.
 */
import { createHash } from 'node:crypto';
import { base58 } from '@scure/base';
import {
  type Address,
  appendTransactionMessageInstructions,
  type Blockhash,
  compileTransaction,
  createNoopSigner,
  createTransactionMessage,
  type Instruction,
  pipe,
  type SignatureBytes,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
  type Transaction,
} from '@solana/kit';
import { getTransferSolInstruction } from '@solana-program/system';
import {
  getCreateAssociatedTokenIdempotentInstruction,
  getMintToInstruction,
  getTransferInstruction,
} from '@solana-program/token';
import { type KeyPair, keyPairFromSeed, sign } from '@/ton/keys/sign';
import { tokenAccountOf } from './tokens';

/**
 * The address has to be the base58 form of the public key in `keys`, as `payerOf` makes it, for
 * `signedBy` files the signature under it.
 */
export interface Payer {
  address: Address;
  keys: KeyPair;
}

/** A wallet's Solana address is its public key. */
export const payerOf = ({ keys }: { keys: KeyPair }): Payer => ({
  keys,
  address: base58.encode(keys.publicKey) as Address,
});

/**
 * The SHA-256 of the name is the 32-byte seed, so the same name gives the same address on every
 * run.
 */
export const payerNamed = (name: string): Payer =>
  payerOf({ keys: keyPairFromSeed(createHash('sha256').update(name).digest()) });

/** Has all the SOL, and mints every token. */
export const treasury = payerNamed('treasury');

/**
 * A no-op signer marks the account as one that must sign, but signs nothing itself.
 */
export const solTransfer = (from: Address, to: Address, amount: bigint): Instruction =>
  getTransferSolInstruction({ source: createNoopSigner(from), destination: to, amount });

/**
 * Idempotent, so it succeeds where the account already exists. That lets `tokenTransfer` and
 * `minting` put it first without looking, and the instruction after it can count on the account.
 */
const opening = (payer: Address, owner: Address, mint: Address) =>
  getCreateAssociatedTokenIdempotentInstruction({
    payer: createNoopSigner(payer),
    ata: tokenAccountOf(owner, mint),
    owner,
    mint,
  });

/** From the sender's associated token account to any. */
export const transferTo = (from: Address, account: Address, mint: Address, amount: bigint): Instruction =>
  getTransferInstruction({
    source: tokenAccountOf(from, mint),
    destination: account,
    authority: createNoopSigner(from),
    amount,
  });

/** The sender pays for the recipient's token account, if there is none. */
export const tokenTransfer = (from: Address, to: Address, mint: Address, amount: bigint): Instruction[] => [
  opening(from, to, mint),
  transferTo(from, tokenAccountOf(to, mint), mint, amount),
];

/** For the treasury to sign. */
export const mintTo = (account: Address, mint: Address, amount: bigint): Instruction =>
  getMintToInstruction({ mint, token: account, mintAuthority: createNoopSigner(treasury.address), amount });

/** The same for somebody's associated token account, which is made if there is none. */
export const minting = (to: Address, mint: Address, amount: bigint): Instruction[] => [
  opening(treasury.address, to, mint),
  mintTo(tokenAccountOf(to, mint), mint, amount),
];

/**
 * The block height of 0 isn't part of the compiled message; the blockhash alone limits the
 * transaction's life.
 */
export const unsignedTransaction = (
  feePayer: Address,
  blockhash: string,
  instructions: Instruction[],
  version: 'legacy' | 0 = 'legacy',
): Transaction =>
  pipe(
    createTransactionMessage({ version }),
    (message) => setTransactionMessageFeePayer(feePayer, message),
    (message) =>
      setTransactionMessageLifetimeUsingBlockhash(
        { blockhash: blockhash as Blockhash, lastValidBlockHeight: 0n },
        message,
      ),
    (message) => appendTransactionMessageInstructions(instructions, message),
    compileTransaction,
  );

/**
 * Returns a new transaction and keeps the signatures already there, so several payers can sign in
 * turn. The payer should be among the message's signers, since any other address would add an
 * entry that the message has no place for.
 */
export function signedBy({ address, keys }: Payer, { messageBytes, signatures }: Transaction): Transaction {
  const signature = sign(Uint8Array.from(messageBytes), keys.secretKey) as SignatureBytes;
  return { messageBytes, signatures: { ...signatures, [address]: signature } };
}
