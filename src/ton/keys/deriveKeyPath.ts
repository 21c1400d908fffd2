import { hmac } from '@noble/hashes/hmac.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { concatBytes, utf8 } from '../bytes';

/** A 32-byte key for each path of labels below one seed. No key tells anything about another. */
export function deriveKeyPath(seed: Uint8Array, path: readonly string[]): Uint8Array {
  let node = hmac(sha512, utf8.encode('Symmetric key seed'), seed);
  for (const label of path) {
    node = hmac(sha512, node.subarray(32), concatBytes(Uint8Array.of(0), utf8.encode(label)));
  }
  return node.slice(0, 32);
}
