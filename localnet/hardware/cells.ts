import { sha256 } from '@noble/hashes/sha2.js';
import type { Address } from '@/ton/address';
import { concatBytes } from '@/ton/bytes';
import type { Amount, Reference } from './Reader';

// The device hashes cells by itself, from bits written as text, and shares no code for that with the app.

export const bitsOf = (value: number | bigint, count: number): string =>
  BigInt.asUintN(count, BigInt(value)).toString(2).padStart(count, '0');

export const byteBits = (bytes: Uint8Array): string => Array.from(bytes, (byte) => bitsOf(byte, 8)).join('');

export const addressBits = ({ workChain, hash }: Address): string => `100${bitsOf(workChain, 8)}${byteBits(hash)}`;

export const coinBits = ({ bytes }: Amount): string => bitsOf(bytes.length, 4) + byteBits(bytes);

export const presenceBit = (value: unknown): string => (value === null ? '0' : '1');

export const bytesOf = (bits: string): Uint8Array =>
  Uint8Array.from(bits.match(/.{1,8}/g) ?? [], (byte) => Number.parseInt(byte.padEnd(8, '0'), 2));

/** An ordinary cell of these bits and of the references that are there. */
export function cellOf(bits: readonly string[], ...candidates: (Reference | null)[]): Reference {
  const content = bits.join('');
  const references = candidates.filter((reference) => reference !== null);
  const size = content.length / 8;
  const hash = sha256(
    concatBytes(
      Uint8Array.of(references.length, Math.floor(size) + Math.ceil(size)),
      bytesOf(Number.isInteger(size) ? content : `${content}1`),
      ...references.map(({ depth }) => bytesOf(bitsOf(depth, 16))),
      ...references.map(({ hash }) => hash),
    ),
  );
  return { hash, depth: Math.max(0, ...references.map(({ depth }) => depth + 1)) };
}
