/*
 * Takes raw transaction bytes apart: checks that they are whole, resolves the indices of the
 * instructions to addresses, and works out the fee. The other functions build on `messageOf`,
 * which lets through only legacy and version 0 messages.
 */
import { base58 } from '@scure/base';
import {
  type Address,
  getCompiledTransactionMessageDecoder,
  getCompiledTransactionMessageEncoder,
  getTransactionDecoder,
  type Transaction,
} from '@solana/kit';

export const MAX_BYTES = 1232;
/**
 * In lamports, for each signature that the message requires.
 */
const SIGNATURE_FEE = 5000n;
const COMPUTE_BUDGET = 'ComputeBudget111111111111111111111111111111';

/** Throws for anything but a whole legacy or version 0 transaction. */
export function readTransaction(bytes: Uint8Array): Transaction {
  const transaction = getTransactionDecoder().decode(bytes);
  // Encoding the decoded message again must give the same bytes. This catches a message that the
  // decoder accepts although something is left over or doesn't fit.
  const again = getCompiledTransactionMessageEncoder().encode(messageOf(transaction));
  if (!Buffer.from(again).equals(Buffer.from(transaction.messageBytes))) throw new Error('The message is not whole');
  return transaction;
}

export function messageOf({ messageBytes }: Transaction) {
  const message = getCompiledTransactionMessageDecoder().decode(messageBytes);
  if (message.version !== 'legacy' && message.version !== 0) throw new Error('The version is not supported');
  return message;
}

/** A transaction's id is its first signature. */
export const signatureOf = ({ signatures }: Transaction): string =>
  base58.encode(Object.values(signatures)[0] ?? new Uint8Array(64));

/**
 * An instruction whose indices are already replaced by addresses, in the order the program expects
 * them.
 */
export interface Step {
  programId: Address;
  accounts: Address[];
  data: Buffer;
}

/** `keys` are the message's own, then those of its lookup tables. */
export const stepsOf = (transaction: Transaction, keys = messageOf(transaction).staticAccounts): Step[] =>
  messageOf(transaction).instructions.map(({ programAddressIndex, accountIndices = [], data = [] }) => ({
    programId: keys[programAddressIndex]!,
    accounts: accountIndices.map((index) => keys[index]!),
    data: Buffer.from(data),
  }));

/** Lamports for the signatures, and for the priority that the transaction bids. */
export function feeOf(transaction: Transaction): bigint {
  const steps = stepsOf(transaction);
  const budget = steps.filter(({ programId }) => programId === COMPUTE_BUDGET);
  // The first data byte is the kind: 2 sets the limit of compute units, 3 the price of one. The
  // value follows from byte 1 on, little-endian.
  const setting = (kind: number) => budget.find(({ data }) => data[0] === kind)?.data;
  // Without a limit each instruction counts 200,000 units, those for the budget itself left out.
  const units = setting(2)?.readUInt32LE(1) ?? 200_000 * (steps.length - budget.length);
  // The units are capped at 1,400,000, and without a price the priority costs nothing.
  const microLamports = BigInt(Math.min(units, 1_400_000)) * (setting(3)?.readBigUInt64LE(1) ?? 0n);
  // Adding 999,999 before the division rounds up: 200,000,000 microlamports make 200 lamports, and
  // a single one still costs 1.
  return (
    SIGNATURE_FEE * BigInt(messageOf(transaction).header.numSignerAccounts) + (microLamports + 999_999n) / 1_000_000n
  );
}
