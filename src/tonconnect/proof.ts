import { sha256 } from '@noble/hashes/sha2.js';
import type { Address } from '@/ton/address';
import { concatBytes, utf8 } from '@/ton/bytes';
import { bigEndian, littleEndian } from './integerBytes';

/** What the proof of a TON address signs; with a public key as `owner`, the proof of a Solana account. */
export function createProofHash(
  owner: Address | Uint8Array,
  domain: string,
  timestamp: number,
  payload: string | Uint8Array,
) {
  const domainBytes = utf8.encode(domain);
  const message = concatBytes(
    utf8.encode('ton-proof-item-v2/'),
    owner instanceof Uint8Array ? owner : concatBytes(bigEndian(owner.workChain, 4), owner.hash),
    littleEndian(domainBytes.length, 4),
    domainBytes,
    littleEndian(timestamp, 8),
    typeof payload === 'string' ? utf8.encode(payload) : payload,
  );
  return sha256(concatBytes(Uint8Array.of(0xff, 0xff), utf8.encode('ton-connect'), sha256(message)));
}
