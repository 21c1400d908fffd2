/*
 * Rebuilds the ton-proof item from the domain, timestamp and payload of a command, hashes it twice
 * with the prefixes of TON Connect, and gives that hash as the message to sign.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import type { Address } from '@/ton/address';
import { concatBytes, utf8 } from '@/ton/bytes';
import type { Reader } from './Reader';
import type { Line, Signing } from './signing';
import { Failure, Status } from './status';

/** Reads what follows the path. `shown` is the line of the wallet's address. */
export function readProof(reader: Reader, wallet: Address, shown: Line): Signing {
  const domainLength = reader.number(1);
  if (domainLength > 128) throw new Failure(Status.proofTooLong);
  const domain = reader.bytes(domainLength);
  const timestamp = reader.bytes(8);
  if (reader.left > 128) throw new Failure(Status.proofTooLong);

  // The four zero bytes are workchain 0. Length and timestamp go in little-endian: a length is at
  // most 128, so its other three bytes are zero, and the timestamp is reversed.
  const item = concatBytes(
    utf8.encode('ton-proof-item-v2/'),
    new Uint8Array(4),
    wallet.hash,
    Uint8Array.of(domainLength, 0, 0, 0),
    domain,
    Uint8Array.from(timestamp).reverse(),
    reader.bytes(reader.left),
  );
  const hash = sha256(concatBytes(Uint8Array.of(0xff, 0xff), utf8.encode('ton-connect'), sha256(item)));
  const lines: Line[] = [shown, ['App domain', new TextDecoder().decode(domain)]];
  return { hash, message: hash, screen: { title: 'Prove address', lines } };
}
