import { ed25519 } from '@noble/curves/ed25519.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes, utf8 } from '../bytes';
import type { Cell } from '../cell/Cell';

// The first key of a process builds a table, just when home has appeared. The library's usual one takes more than twice
// as long, and pays off only after about a hundred signatures.
ed25519.Point.BASE.precompute(4);

export interface KeyPair {
  /** 32 bytes. */
  publicKey: Uint8Array;
  /** 64 bytes: the seed, then the public key. */
  secretKey: Uint8Array;
}

export function keyPairFromSeed(seed: Uint8Array): KeyPair {
  const publicKey = ed25519.getPublicKey(seed);
  return { publicKey, secretKey: concatBytes(seed, publicKey) };
}

/** Signs with the seed alone: fee estimates pass a secret key of zeros, whose second half is no public key. */
export function sign(message: Uint8Array, secretKey: Uint8Array): Uint8Array {
  if (secretKey.length !== 64) throw new Error('A secret key has 64 bytes');
  return ed25519.sign(message, secretKey.subarray(0, 32));
}

/** False for a wrong signature and for keys and signatures that are none. */
export function verify(message: Uint8Array, signature: Uint8Array, publicKey: Uint8Array): boolean {
  if (signature.length !== 64 || publicKey.length !== 32) return false;
  return ed25519.verify(signature, message, publicKey);
}

/** Signs a cell in a form that no contract can take for a wallet request. */
export function safeSign(cell: Cell, secretKey: Uint8Array): Uint8Array {
  return sign(safeSignDigest(cell), secretKey);
}

export function safeSignVerify(cell: Cell, signature: Uint8Array, publicKey: Uint8Array): boolean {
  return verify(safeSignDigest(cell), signature, publicKey);
}

function safeSignDigest(cell: Cell): Uint8Array {
  return sha256(concatBytes(Uint8Array.of(0xff, 0xff), utf8.encode('ton-safe-sign-magic'), cell.hash()));
}
