import { instructionFields } from './instructionFields';
import type { ParsedSolanaInstruction, RawInstruction } from './parseInstructions';

interface TokenAccount extends Pick<ParsedSolanaInstruction, 'mint' | 'holder'> {
  /** Somebody else may have got rights over it. */
  isShared?: boolean;
}

/** Whose the token account is that an instruction makes. Undefined if it makes none: other new accounts have no mint. */
function newHolder(record: ParsedSolanaInstruction): string | undefined {
  const { name, action, accounts = [], args } = record;
  const isNew = action === 'createAccount' || name === 'createAssociatedTokenAccount';
  if (!isNew || !instructionFields(record).mint) return undefined;
  const listed = accounts.find((one) => one.name === 'owner')?.pubkey;
  return listed ?? (Array.isArray(args) ? undefined : args?.owner);
}

/**
 * Adds what the transaction itself says of its token accounts. That holds for the instructions after the one that says it:
 * before, the same address can have been somebody else's. `steps` are what the records were read from.
 */
export function withTokenAccounts(
  records: ParsedSolanaInstruction[],
  steps: RawInstruction[],
): ParsedSolanaInstruction[] {
  const known = new Map<string | null, TokenAccount>();

  /** Whose a new account becomes is said by the next instruction that has it, or can't be told. */
  function nextHolder(index: number, address: string | null): string | null {
    const { keys } = steps[index]!;
    // Two records of one instruction share its keys.
    const next = records.find(
      (_, at) => at > index && steps[at]!.keys !== keys && steps[at]!.keys.some(({ pubkey }) => pubkey === address),
    );
    return (next && instructionFields(next).to === address && newHolder(next)) || null;
  }

  return records.map((record, index) => {
    const { name, action, accounts, signers = [] } = record;
    const { from, to, mint, isNuvelaOp } = instructionFields(record);
    const spent = known.get(from)?.mint;
    const { holder, isShared } = known.get(to) ?? {};

    const made = newHolder(record);
    if (made) {
      // An associated account may be there already, with the rights that others have got.
      if (isShared && name === 'createAssociatedTokenAccount') return { ...record, holder: null };
      known.set(to, { mint, holder: made });
      return { ...record, holder: made };
    }
    if (action === 'createAccount' || name === 'createAccount') return { ...record, holder: nextHolder(index, to) };

    if (action === 'changeOwner') known.set(from, { mint: spent, holder: null, isShared: true });
    if (action === 'closeAccount') known.set(from, { holder: null });
    // What isn't decoded may do both, with a signature.
    const changed = accounts || signers.length === 0 ? [] : steps[index]!.keys.filter((key) => key.isWritable);
    for (const { pubkey } of changed) known.set(pubkey, { holder: null, isShared: true });

    const isPaid = !isNuvelaOp && action !== 'approve' && action !== 'changeOwner';
    return { ...record, mint: spent, holder: isPaid ? holder : null };
  });
}
