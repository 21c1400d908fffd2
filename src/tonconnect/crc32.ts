/*
 * Computes a CRC-32 one byte at a time from a table of 256 remainders, which the first call builds
 * and later calls share.
 */
import { utf8 } from '@/ton/bytes';

let table: Uint32Array | undefined;

function entryOf(byte: number): number {
  let crc = byte;
  for (let bit = 0; bit < 8; bit++) crc = (crc >>> 1) ^ (crc & 1 ? 0xedb88320 : 0);
  return crc;
}

/** The common CRC-32, unsigned. Bags of cells carry another sum, CRC-32C. */
export function crc32(bytes: Uint8Array): number {
  table ??= new Uint32Array(256).map((_, byte) => entryOf(byte));
  let crc = -1;
  // The mask keeps the index within 0 to 255.
  for (const byte of bytes) crc = (crc >>> 8) ^ table[(crc ^ byte) & 255]!;
  return ~crc >>> 0;
}

export const crc32str = (text: string): number => crc32(utf8.encode(text));
