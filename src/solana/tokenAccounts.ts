import { ed25519 } from '@noble/curves/ed25519.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { base58 } from '@scure/base';
import { concatBytes, utf8 } from '@/ton/bytes';
import type { AccountInfo, SolanaRpc } from './rpc';
import { uintOf } from './uintOf';

export const SYSTEM_PROGRAM = '11111111111111111111111111111111';
export const TOKEN_PROGRAM = 'TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA';
export const TOKEN_2022_PROGRAM = 'TokenzQdBNbLqP5VEhdkAS6EPFLC1PHnBqCXEpPxuEb';
export const ASSOCIATED_TOKEN_PROGRAM = 'ATokenGPvbdGVxr1b2hvZbsiqW5xWH25efTNsLJA8knL';

export const TOKEN_ACCOUNT_BYTES = 165;
const MINT_BYTES = 82;
/** Which extensions an account of the newer program gets depends on its mint. These are all that it can begin with. */
const EXTENDED_ACCOUNT_BYTES = 195;

/** Working one out is slow on phones, and every row of a history asks. */
const associated = new Map<string, string>();

/** Where an owner keeps a token of that program, whether the account exists or not. */
export function associatedTokenAddress(owner: string, mint: string, program = TOKEN_PROGRAM): string {
  const key = `${owner} ${mint} ${program}`;
  const address = associated.get(key) ?? deriveAssociated(owner, mint, program);
  associated.set(key, address);
  return address;
}

function deriveAssociated(owner: string, mint: string, program: string): string {
  const seeds = [owner, program, mint].map((address) => base58.decode(address));
  const suffix = concatBytes(base58.decode(ASSOCIATED_TOKEN_PROGRAM), utf8.encode('ProgramDerivedAddress'));
  for (let bump = 255; bump > 0; bump--) {
    const hash = sha256(concatBytes(...seeds, Uint8Array.of(bump), suffix));
    if (!isOnCurve(hash)) return base58.encode(hash);
  }
  throw new Error('This owner can have no token account');
}

/** Whether a program has taken over somebody's wallet. Its key can pay no more SOL from there, but tokens still obey it. */
export const isGivenAway = (address: string, { owner, data }: AccountInfo): boolean =>
  owner !== SYSTEM_PROGRAM && data.length === 0 && isOnCurve(base58.decode(address));

function isOnCurve(bytes: Uint8Array): boolean {
  try {
    ed25519.Point.fromBytes(bytes, true);
    return true;
  } catch {
    return false;
  }
}

/** With extensions a mint is filled up to a token account's length, and the next byte tells the two apart. */
const [MINT, TOKEN_ACCOUNT] = [1, 2];

function isOfTokenProgram({ owner, data }: AccountInfo, bytes: number, kind: number): boolean {
  const isPlain = data.length === bytes && (owner === TOKEN_PROGRAM || owner === TOKEN_2022_PROGRAM);
  return isPlain || (owner === TOKEN_2022_PROGRAM && data[TOKEN_ACCOUNT_BYTES] === kind);
}

interface TokenAccount {
  mint: string;
  owner: string;
  tokens: bigint;
  /** Who else may close it while it is empty. With its key, they can then make it anew as their own. */
  closer?: string;
}

/** Where it says whether it has an owner yet, and whether somebody else may close it. */
const [STATE, HAS_CLOSER] = [108, 129];

/**
 * What a token account of either program holds, and whose that is: an owner can give away even an associated account. Null
 * for any other account, and for none.
 */
export function tokensIn(account: AccountInfo | null): TokenAccount | null {
  if (!account || !isOfTokenProgram(account, TOKEN_ACCOUNT_BYTES, TOKEN_ACCOUNT) || !account.data[STATE]) return null;
  const { data } = account;
  const keyAt = (offset: number) => base58.encode(data.subarray(offset, offset + 32));
  const [owner, closer] = [keyAt(32), data[HAS_CLOSER] ? keyAt(HAS_CLOSER + 4) : undefined];
  return {
    mint: keyAt(0),
    owner,
    tokens: uintOf(data.subarray(64, 72)),
    closer: closer === owner ? undefined : closer,
  };
}

/** The mint of a token account of the Token program. Null for any other account, and for none. */
export const mintOfTokenAccount = (account: AccountInfo | null): string | null =>
  account?.owner === TOKEN_PROGRAM ? (tokensIn(account)?.mint ?? null) : null;

export interface NewTokenAccount {
  address: string;
  /** The older one if absent. */
  program?: string;
  /** By then it is closed, if it was there. */
  isClosed?: boolean;
}

/** What it takes to make those of the accounts that aren't there, in lamports. */
export async function rentOfMissing(accounts: readonly NewTokenAccount[], client: SolanaRpc): Promise<bigint> {
  const rents = accounts.map(async ({ address, program, isClosed }) => {
    // Anybody can put lamports at that address, which makes no token account of it.
    if (!isClosed && tokensIn(await client.getAccountInfo(address))) return 0n;
    const bytes = program === TOKEN_2022_PROGRAM ? EXTENDED_ACCOUNT_BYTES : TOKEN_ACCOUNT_BYTES;
    return client.getMinimumBalanceForRentExemption(bytes);
  });
  return (await Promise.all(rents)).reduce((sum, rent) => sum + rent, 0n);
}

/** Null for an account that is no mint, and for none. */
export function decimalsOfMint(account: AccountInfo | null): number | null {
  if (!account || !isOfTokenProgram(account, MINT_BYTES, MINT)) return null;
  const [decimals = null, isInitialized] = account.data.subarray(44);
  return isInitialized ? decimals : null;
}
