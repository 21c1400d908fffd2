import { base58 } from '@scure/base';
import { SYSTEM_PROGRAM, TOKEN_PROGRAM } from './tokenAccounts';

/** How many accounts a transfer has of its own, by its program and the first byte of its data. */
const ownAccounts = new Map([
  [`${SYSTEM_PROGRAM} 2`, 2],
  [`${TOKEN_PROGRAM} 3`, 3],
  [`${TOKEN_PROGRAM} 12`, 4],
]);

interface WrittenInstruction {
  programId: string;
  accounts: readonly string[];
  /** In Base58. */
  data: string;
}

/** The keys by which a shop finds this transfer. None in any other instruction, nor if its data can't be read. */
export function referencesIn({ programId, accounts, data }: WrittenInstruction): string[] {
  try {
    return accounts.slice(ownAccounts.get(`${programId} ${base58.decode(data)[0]}`) ?? accounts.length);
  } catch {
    return [];
  }
}
