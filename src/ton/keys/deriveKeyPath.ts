import { hmac } from '@noble/hashes/hmac.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';

/** A 32-byte key for each path of labels below one seed. No key tells anything about another. */
export function deriveKeyPath(seed: Uint8Array, path: readonly string[]): Uint8Array {
  let node = hmac(sha512, utf8ToBytes('Symmetric key seed'), seed);
  for (const label of path) {
    node = hmac(sha512, node.subarray(32), concatBytes(Uint8Array.of(0), utf8ToBytes(label)));
  }
  return node.slice(0, 32);
}
