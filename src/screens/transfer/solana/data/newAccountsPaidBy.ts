import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';
import type { NewTokenAccount } from '@/solana/tokenAccounts';

/** The token accounts that a transaction makes at the wallet's cost, should they be missing. */
export function newAccountsPaidBy(owner: string, instructions: readonly ParsedSolanaInstruction[]): NewTokenAccount[] {
  const accounts = new Map<string, NewTokenAccount>();
  for (const { name, accounts: named = [] } of instructions) {
    const keyOf = (role: string) => named.find((one) => one.name === role)?.pubkey;
    const address = keyOf('associatedToken');
    if (name !== 'createAssociatedTokenAccount' || !address || keyOf('payer') !== owner) continue;
    accounts.set(address, { address, program: keyOf('tokenProgram') });
  }
  return [...accounts.values()];
}
