import { ed25519 } from '@noble/curves/ed25519.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { base58 } from '@scure/base';
import { concatBytes, utf8 } from '@/ton/bytes';
import type { AccountInfo } from './rpc';

export const TOKEN_PROGRAM = 'TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA';
export const TOKEN_2022_PROGRAM = 'TokenzQdBNbLqP5VEhdkAS6EPFLC1PHnBqCXEpPxuEb';
export const ASSOCIATED_TOKEN_PROGRAM = 'ATokenGPvbdGVxr1b2hvZbsiqW5xWH25efTNsLJA8knL';

const TOKEN_ACCOUNT_BYTES = 165;
const MINT_BYTES = 82;

/** Where an owner keeps a token of the Token program, whether that account exists or not. */
export function associatedTokenAddress(owner: string, mint: string): string {
  const seeds = [owner, TOKEN_PROGRAM, mint].map((address) => base58.decode(address));
  const suffix = concatBytes(base58.decode(ASSOCIATED_TOKEN_PROGRAM), utf8.encode('ProgramDerivedAddress'));
  for (let bump = 255; bump > 0; bump--) {
    const hash = sha256(concatBytes(...seeds, Uint8Array.of(bump), suffix));
    if (!isOnCurve(hash)) return base58.encode(hash);
  }
  throw new Error('This owner can have no token account');
}

function isOnCurve(bytes: Uint8Array): boolean {
  try {
    ed25519.Point.fromBytes(bytes, true);
    return true;
  } catch {
    return false;
  }
}

/** The mint of a token account of the Token program. Null for any other account, and for none. */
export function mintOfTokenAccount(account: AccountInfo | null): string | null {
  if (account?.owner !== TOKEN_PROGRAM || account.data.length !== TOKEN_ACCOUNT_BYTES) return null;
  return base58.encode(account.data.subarray(0, 32));
}

/** Null for an account that is no mint, and for none. */
export function decimalsOfMint(account: AccountInfo | null): number | null {
  if (!account) return null;
  const { owner, data } = account;
  const isPlain = data.length === MINT_BYTES && (owner === TOKEN_PROGRAM || owner === TOKEN_2022_PROGRAM);
  // With extensions a mint is filled up to a token account's length, and the next byte tells the two apart.
  const isExtended = owner === TOKEN_2022_PROGRAM && data[TOKEN_ACCOUNT_BYTES] === 1;
  const [decimals = null, isInitialized] = data.subarray(44);
  return (isPlain || isExtended) && isInitialized ? decimals : null;
}
