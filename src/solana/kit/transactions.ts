import {
  AccountRole,
  address,
  appendTransactionMessageInstructions,
  blockhash,
  compileTransaction,
  createNoopSigner,
  createTransactionMessage,
  getCompiledTransactionMessageDecoder,
  getCompiledTransactionMessageEncoder,
  getTransactionDecoder,
  getTransactionEncoder,
  type Instruction,
  pipe,
  type SignatureBytes,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
  type Transaction,
} from '@solana/kit';
import { getTransferSolInstruction } from '@solana-program/system';
import { getCreateAssociatedTokenIdempotentInstruction, getTransferCheckedInstruction } from '@solana-program/token';
import { equalBytes, utf8 } from '@/ton/bytes';
import { MEMO_PROGRAM } from '../memo';
import { MAX_TRANSACTION_BYTES, type WireTransaction } from '../order';

export interface TransferPlan {
  /** Signs, and pays the fee. */
  sender: string;
  /** The account that is credited: for tokens, a token account. */
  destination: string;
  /** Whose associated account the destination is, if it has to be made first, at the sender's cost. */
  newOwner?: string;
  /** Null for SOL. `source` is the sender's token account. */
  token: { source: string; mint: string; decimals: number } | null;
  amount: bigint;
  reference?: readonly string[];
  comment?: string | null;
}

/**
 * A legacy transaction without its signature. Shops look for their payment as its last instruction, and for their memo, which
 * names no account, right before it.
 */
export function compileTransfer(plan: TransferPlan, recentBlockhash: string): WireTransaction {
  const { token, newOwner, amount, reference = [], comment } = plan;
  const sender = createNoopSigner(address(plan.sender));
  const destination = address(plan.destination);
  const instructions: Instruction[] = [];
  if (token && newOwner) {
    const [owner, mint] = [address(newOwner), address(token.mint)];
    // It does no harm when somebody was faster.
    instructions.push(getCreateAssociatedTokenIdempotentInstruction({ payer: sender, ata: destination, owner, mint }));
  }
  if (comment) instructions.push({ programAddress: address(MEMO_PROGRAM), data: utf8.encode(comment) });
  const transfer = token
    ? getTransferCheckedInstruction({
        source: address(token.source),
        mint: address(token.mint),
        destination,
        authority: sender,
        amount,
        decimals: token.decimals,
      })
    : getTransferSolInstruction({ source: sender, destination, amount });
  const references = reference.map((key) => ({ address: address(key), role: AccountRole.WRITABLE }));
  instructions.push({ ...transfer, accounts: [...transfer.accounts, ...references] });

  const lifetime = { blockhash: blockhash(recentBlockhash), lastValidBlockHeight: 0n };
  return pipe(
    createTransactionMessage({ version: 'legacy' }),
    (message) => setTransactionMessageFeePayer(sender.address, message),
    (message) => setTransactionMessageLifetimeUsingBlockhash(lifetime, message),
    (message) => appendTransactionMessageInstructions(instructions, message),
    compileTransaction,
    encode,
  );
}

const encode = (transaction: Transaction): WireTransaction =>
  new Uint8Array(getTransactionEncoder().encode(transaction));

export interface TransactionContents {
  version: 'legacy' | 0;
  /** What is signed. */
  message: Uint8Array;
  /** One for each signer, the fee payer first. */
  slots: { signer: string; signature: Uint8Array | null }[];
  blockhash: string;
  instructions: {
    programId: string;
    /** Null stands for an account from a lookup table. */
    keys: ({ pubkey: string; isSigner: boolean; isWritable: boolean } | null)[];
    data: Uint8Array;
  }[];
}

/** Raises unless the bytes are one whole legacy or version 0 transaction, and nothing else. */
export function readTransaction(wire: WireTransaction): TransactionContents {
  if (wire.length > MAX_TRANSACTION_BYTES) throw new Error('The transaction is too large');
  const transaction = getTransactionDecoder().decode(wire);
  const message = new Uint8Array(transaction.messageBytes);
  const compiled = decodeMessage(message);
  if (!equalBytes(encode(transaction), wire)) throw new Error('The transaction is malformed');

  const { staticAccounts, header } = compiled;
  const keys = staticAccounts.map((pubkey, index) => {
    const isSigner = index < header.numSignerAccounts;
    const isWritable = isSigner
      ? index < header.numSignerAccounts - header.numReadonlySignerAccounts
      : index < staticAccounts.length - header.numReadonlyNonSignerAccounts;
    return { pubkey, isSigner, isWritable };
  });
  const tables = compiled.version === 0 ? (compiled.addressTableLookups ?? []) : [];
  const accountCount = tables.reduce(
    (count, table) => count + table.writableIndexes.length + table.readonlyIndexes.length,
    keys.length,
  );
  const instructions = compiled.instructions.map(({ programAddressIndex, accountIndices = [], data = [] }) => {
    const programId = staticAccounts[programAddressIndex];
    if (!programId || accountIndices.some((index) => index >= accountCount)) throw new Error('An account is missing');
    return { programId, keys: accountIndices.map((index) => keys[index] ?? null), data: new Uint8Array(data) };
  });
  const slots = Object.entries(transaction.signatures).map(([signer, signature]) => ({ signer, signature }));
  if (slots.length === 0) throw new Error('The transaction has no fee payer');
  return { version: compiled.version, message, slots, blockhash: compiled.lifetimeToken, instructions };
}

/** The decoder takes bytes after the end, and reads a message that is cut off as one without instructions. */
function decodeMessage(message: Uint8Array) {
  const compiled = getCompiledTransactionMessageDecoder().decode(message);
  if (compiled.version !== 'legacy' && compiled.version !== 0) throw new Error('The version is not supported');
  const again = new Uint8Array(getCompiledTransactionMessageEncoder().encode(compiled));
  if (!equalBytes(again, message)) throw new Error('The message is malformed');
  return compiled;
}

/** A transaction around a message, with every signature still missing. */
export function unsignedTransaction(message: Uint8Array): WireTransaction {
  const { staticAccounts, header } = decodeMessage(message);
  const signers = staticAccounts.slice(0, header.numSignerAccounts);
  return encode({
    messageBytes: message as unknown as Transaction['messageBytes'],
    signatures: Object.fromEntries(signers.map((signer) => [signer, null])),
  });
}

/** No signature holds for another block hash, so none is kept. The accounts keep their order. */
export function withBlockhash(wire: WireTransaction, lifetimeToken: string): WireTransaction {
  const renewed = { ...decodeMessage(readTransaction(wire).message), lifetimeToken };
  return unsignedTransaction(new Uint8Array(getCompiledTransactionMessageEncoder().encode(renewed)));
}

/** Raises for one who is not asked to sign: the encoder would silently add a slot for them. */
export function withSignature(wire: WireTransaction, signer: string, signature: Uint8Array): WireTransaction {
  const { messageBytes, signatures } = getTransactionDecoder().decode(wire);
  if (!Object.hasOwn(signatures, signer)) throw new Error('The transaction asks for no signature of this key');
  return encode({ messageBytes, signatures: { ...signatures, [signer]: signature as SignatureBytes } });
}
