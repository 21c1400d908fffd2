import { instructionFields } from '@/solana/instructions/instructionFields';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';

/** Whether an instruction names money, an account or rights that go to anybody but the wallet. */
export function isLoss(instruction: ParsedSolanaInstruction, owner: string): boolean {
  const { to, takes, validAmount } = instructionFields(instruction);
  if (instruction.action === 'approve' || instruction.action === 'changeOwner') return true;
  return to !== owner && (!!takes || !!validAmount);
}
