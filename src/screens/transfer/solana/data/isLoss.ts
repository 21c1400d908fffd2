import { instructionFields } from '@/solana/instructions/instructionFields';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';

/** Whether an instruction gives money, an account or rights to anybody but the wallet, or might: nobody can tell of each. */
export function isLoss(instruction: ParsedSolanaInstruction, owner: string): boolean {
  const { action, program, signers } = instruction;
  const { to, takes, validAmount, isNuvelaOp } = instructionFields(instruction);
  // What the System program does is decoded, but for its harmless kinds.
  if (signers?.includes(owner) && program !== 'System Program') return true;
  if (action === 'approve' || action === 'changeOwner' || isNuvelaOp) return true;
  return to !== owner && (!!takes || !!validAmount);
}
