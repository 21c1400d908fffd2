import { instructionFields } from '@/solana/instructions/instructionFields';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';

/** Whether an instruction gives money, an account or rights to anybody but the wallet, or might: nobody can tell of each. */
export function isLoss(instruction: ParsedSolanaInstruction, owner: string): boolean {
  const { name, action, signers } = instruction;
  const { to, takes, validAmount, isNuvelaOp } = instructionFields(instruction);
  // Advancing a nonce takes nothing.
  if (signers?.includes(owner) && name !== 'system-instruction-4') return true;
  if (action === 'approve' || action === 'changeOwner' || isNuvelaOp) return true;
  return to !== owner && (!!takes || !!validAmount);
}
