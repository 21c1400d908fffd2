import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';
import type { NewTokenAccount } from '@/solana/tokenAccounts';

/** The token accounts that a transaction makes at the wallet's cost, should they be missing. */
export function newAccountsPaidBy(owner: string, instructions: readonly ParsedSolanaInstruction[]): NewTokenAccount[] {
  const paid: NewTokenAccount[] = [];
  /** Whether an account is there, as far as the transaction says it. */
  const isThere = new Map<string, boolean>();
  for (const { name, action, accounts = [] } of instructions) {
    const keyOf = (role: string) => accounts.find((one) => one.name === role)?.pubkey;
    const closed = action === 'closeAccount' && keyOf('from');
    if (closed) isThere.set(closed, false);
    const address = name === 'createAssociatedTokenAccount' && keyOf('associatedToken');
    if (!address || isThere.get(address)) continue;
    if (keyOf('payer') === owner) {
      paid.push({ address, program: keyOf('tokenProgram'), isClosed: isThere.get(address) === false });
    }
    isThere.set(address, true);
  }
  return paid;
}
