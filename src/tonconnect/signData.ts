/*
 * Signs data for a web app, with the wallet's address, the app's domain and the time bound into
 * the hash. Text and binary payloads are hashed as one run of bytes, while a cell payload becomes
 * part of a new cell whose hash is signed.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import type { Address } from '@/ton/address';
import { concatBytes, fromBase64, toBase64, utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { sign } from '@/ton/keys/sign';
import { crc32str } from './crc32';
import { encodeDnsName } from './encodeDnsName';
import { bigEndian } from './integerBytes';
import type { SignDataPayload } from './protocol';

type CellPayload = Extract<SignDataPayload, { type: 'cell' }>;

/**
 * The length marks where a field of free size ends. 'app.test:8443' has 13 bytes, so 00 00 00 0d
 * precedes it.
 */
const withLength = (bytes: Uint8Array) => concatBytes(bigEndian(bytes.length, 4), bytes);

/** Unlike in a proof, all numbers are big-endian here. */
export function createTextBinaryHash(
  payload: Exclude<SignDataPayload, CellPayload>,
  address: Address,
  domain: string,
  timestamp: number,
): Uint8Array {
  // TypeScript narrows `payload` through this constant as long as the parameter is never
  // reassigned.
  const isText = payload.type === 'text';
  return sha256(
    concatBytes(
      Uint8Array.of(0xff, 0xff),
      utf8.encode('ton-connect/sign-data/'),
      bigEndian(address.workChain, 4),
      address.hash,
      withLength(utf8.encode(domain)),
      bigEndian(timestamp, 8),
      utf8.encode(isText ? 'txt' : 'bin'),
      withLength(isText ? utf8.encode(payload.text) : fromBase64(payload.bytes)),
    ),
  );
}

/**
 * The schema enters just as its checksum, the payload as a reference, whose hash covers its whole
 * tree. A domain that `encodeDnsName` refuses makes this throw; an accepted one has at most 126
 * bytes, or 1008 bits, within a cell's 1023.
 */
export const createCellHash = (payload: CellPayload, address: Address, domain: string, timestamp: number): Uint8Array =>
  beginCell()
    .storeUint(0x75569022, 32)
    .storeUint(crc32str(payload.schema), 32)
    .storeUint(timestamp, 64)
    .storeAddress(address)
    .storeRef(beginCell().storeBytesTail(encodeDnsName(domain)).endCell())
    .storeRef(Cell.fromBase64(payload.cell))
    .endCell()
    .hash();

interface Signing {
  address: Address;
  domain: string;
  /** Unix seconds. */
  timestamp: number;
  secretKey: Uint8Array;
}

/** The `result` of a "signData" request. The app's bytes are never signed as they are: they could be a transfer. */
export function signData(payload: SignDataPayload, { address, domain, timestamp, secretKey }: Signing) {
  const hash =
    payload.type === 'cell'
      ? createCellHash(payload, address, domain, timestamp)
      : createTextBinaryHash(payload, address, domain, timestamp);
  // Time and domain go back exactly as hashed, since a verifier needs them to rebuild the hash.
  return { signature: toBase64(sign(hash, secretKey)), timestamp, address: address.toRawString(), domain, payload };
}
