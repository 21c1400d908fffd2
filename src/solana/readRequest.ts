import { fromBase64 } from '@/ton/bytes';
import {
  isDecodedProgram,
  type ParsedSolanaInstruction,
  parseTransactionInstructions,
} from './instructions/parseInstructions';
import type { Kit } from './loadKit';
import type { WireTransaction } from './order';

/** A transaction that somebody else has built, and all that it does. */
export interface SolanaRequest {
  transaction: WireTransaction;
  instructions: ParsedSolanaInstruction[];
  /** It came by the call that also takes version 0. */
  isVersioned: boolean;
}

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
    const { version, instructions } = kit.readTransaction(transaction);
    const isVersioned = kind === 'versioned-transaction';
    if (version !== 'legacy' && !isVersioned) return null;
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
