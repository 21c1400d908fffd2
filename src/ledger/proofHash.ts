/*
 * Hashes an address, domain, time and payload in two rounds of SHA-256, the inner digest going
 * into the outer one.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import type { Address } from '@/ton/address';
import { concatBytes } from '@/ton/bytes';
import { text, uint } from './fields';
import type { LedgerProofRequest } from './LedgerClient.types';

/** What is signed for a "ton_proof". */
export function proofHash({ workChain, hash }: Address, { domain, timestamp, payload }: LedgerProofRequest) {
  // Encoded first, because the length written below counts bytes, which can outnumber the
  // characters.
  const name = text(domain);
  const item = concatBytes(
    text('ton-proof-item-v2/'),
    uint(workChain >>> 0, 4),
    hash,
    uint(name.length, 4).reverse(),
    name,
    uint(timestamp, 8).reverse(),
    payload,
  );
  return sha256(concatBytes(uint(0xffff, 2), text('ton-connect'), sha256(item)));
}
