import { fromNano } from '@/ton/coins';
import type { IdlFields } from './nuvelaIdl';

/** An instruction of the System or a Token program: what it reads, and what that means to the wallet. */
export interface Operation {
  /** In place of its number. */
  name?: string;
  /** What it does, where the name doesn't say it: the name of another that does the same, or one for several. */
  action?: 'createAccount' | 'systemTransfer' | 'changeOwner' | 'approve' | 'burn' | 'closeAccount';
  /** As `accountsIn` reads them. */
  accounts: string;
  args: IdlFields;
  /** What it takes of its first account while no argument says how much: all SOL, that above the rent, or all tokens. */
  takes?: 'lamports' | 'excess' | 'tokens';
  /** Its one line, for shortened accounts. */
  describe?(args: Record<string, string>, accounts: string[]): string;
}

const byKind = (operations: Record<number, Operation>) => new Map(Object.entries(operations));

const changeOfOwner = { action: 'changeOwner', args: { to: 'pubkey' }, takes: 'lamports' } as const;
const seeded = { base: 'pubkey', seed: 'string' } as const;
const creation = { lamports: 'u64', space: 'u64', owner: 'pubkey' } as const;

export const systemOperations = byKind({
  0: {
    name: 'createAccount',
    accounts: 'from:ws newAccount:ws',
    args: creation,
    describe: ({ lamports = '', space }) =>
      `Create account with ${fromNano(BigInt(lamports))} SOL and ${space} bytes of space`,
  },
  1: { ...changeOfOwner, accounts: 'from:ws' },
  2: {
    name: 'systemTransfer',
    accounts: 'from:ws to:w',
    args: { amount: 'u64' },
    describe: ({ amount = '' }, [from, to]) => `Transfer ${fromNano(BigInt(amount))} SOL from ${from} to ${to}`,
  },
  3: {
    action: 'createAccount',
    accounts: 'from:ws newAccount:w',
    args: { ...seeded, ...creation },
  },
  5: { action: 'systemTransfer', accounts: 'from:w to:w', args: { amount: 'u64' } },
  // Whoever may advance an account's nonce may also withdraw its SOL.
  6: { ...changeOfOwner, accounts: 'from:w' },
  7: { ...changeOfOwner, accounts: 'from:w' },
  // An account that has room for data can't pay any more.
  8: { accounts: 'from:ws', args: { space: 'u64' }, takes: 'lamports' },
  9: { ...changeOfOwner, accounts: 'from:w base:s', args: { ...seeded, space: 'u64', to: 'pubkey' } },
  10: { ...changeOfOwner, accounts: 'from:w base:s', args: { ...seeded, to: 'pubkey' } },
  11: { action: 'systemTransfer', accounts: 'from:w base:s to:w', args: { amount: 'u64' } },
  13: { action: 'createAccount', accounts: 'newAccount:ws from:ws', args: creation },
});

const amount = { amount: 'u64' } as const;
const checkedAmount = { amount: 'u64', decimals: 'u8' } as const;

/** An account is there by then, and becomes a token account. */
const tokenAccount = { action: 'createAccount', accounts: 'newAccount:w mint', args: { owner: 'pubkey' } } as const;

export const tokenOperations = byKind({
  1: { action: 'createAccount', accounts: 'newAccount:w mint owner', args: {} },
  3: {
    name: 'tokenTransfer',
    accounts: 'source:w destination:w owner:s',
    args: amount,
    describe: ({ amount }, [source, destination]) => `Transfer ${amount} tokens from ${source} to ${destination}`,
  },
  4: { action: 'approve', accounts: 'from:w to owner:s', args: amount },
  6: {
    action: 'changeOwner',
    accounts: 'from:w owner:s',
    args: { right: 'u8', to: { option: 'pubkey' } },
    takes: 'tokens',
  },
  8: { action: 'burn', accounts: 'from:w mint:w owner:s', args: amount },
  9: { action: 'closeAccount', accounts: 'from:w to:w owner:s', args: {}, takes: 'lamports' },
  12: { accounts: 'source:w mint destination:w owner:s', args: checkedAmount },
  13: { action: 'approve', accounts: 'from:w mint to owner:s', args: checkedAmount },
  15: { action: 'burn', accounts: 'from:w mint:w owner:s', args: checkedAmount },
  16: tokenAccount,
  18: tokenAccount,
  38: { action: 'systemTransfer', accounts: 'from:w to:w owner:s', args: {}, takes: 'excess' },
  45: {
    action: 'systemTransfer',
    accounts: 'from:w to:w owner:s',
    args: { amount: { option: 'u64' } },
    takes: 'excess',
  },
});
