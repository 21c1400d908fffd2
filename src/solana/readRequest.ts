import { base58 } from '@scure/base';
import { fromBase64 } from '@/ton/bytes';
import { verify } from '@/ton/keys/sign';
import {
  isDecodedProgram,
  type ParsedSolanaInstruction,
  parseTransactionInstructions,
} from './instructions/parseInstructions';
import type { Kit } from './loadKit';
import type { WireTransaction } from './order';
import { SYSTEM_PROGRAM } from './tokenAccounts';

/** A transaction that somebody else has built, and all that it does. */
export interface SolanaRequest {
  transaction: WireTransaction;
  instructions: ParsedSolanaInstruction[];
  /** It came by the call that also takes version 0. */
  isVersioned: boolean;
}

/** The System program's kinds that make an account by its own signature, and where they name it. */
const newAccountAt = new Map([
  [0, 1],
  [13, 0],
]);

/**
 * Whether an account is made that hasn't signed. Only the wallet's signature is still to come, so that is the wallet itself.
 * A program could then let somebody else spend what comes in.
 */
const makesWalletAnew = ({ message, slots, instructions }: ReturnType<Kit['readTransaction']>) =>
  instructions.some(({ programId, keys, data }) => {
    const index = programId === SYSTEM_PROGRAM ? newAccountAt.get(data[0]!) : undefined;
    if (index === undefined) return false;
    const slot = slots.find(({ signer }) => signer === keys[index]?.pubkey);
    // Anybody can fill the wallet's slot with rubbish.
    return !slot?.signature || !verify(message, slot.signature, base58.decode(slot.signer));
  });

/** Reads Base64 from a page or a shop. Null unless every byte of it is understood. */
export function readRequest(
  kit: Kit,
  kind: 'message' | 'transaction' | 'versioned-transaction',
  text: string,
  cardProgram: string,
): SolanaRequest | null {
  try {
    const bytes = fromBase64(text);
    const transaction = kind === 'message' ? kit.unsignedTransaction(bytes) : bytes;
    const contents = kit.readTransaction(transaction);
    const { version, instructions } = contents;
    const isVersioned = kind === 'versioned-transaction';
    if (version !== 'legacy' && !isVersioned) return null;
    if (makesWalletAnew(contents)) return null;
    // Lookup tables aren't read, so a card couldn't say whom such an instruction pays.
    if (instructions.some(({ programId, keys }) => keys.includes(null) && isDecodedProgram(programId, cardProgram))) {
      return null;
    }
    const raw = instructions.map((one) => ({ ...one, keys: one.keys.filter((key) => key !== null) }));
    const paysUnseen = instructions.some(({ keys }) => keys.includes(null));
    return { transaction, instructions: parseTransactionInstructions(raw, cardProgram, paysUnseen), isVersioned };
  } catch {
    return null;
  }
}
