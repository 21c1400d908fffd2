import { utf8 } from '@/ton/bytes';

/**
 * A number from 0 to `count` - 1 that belongs to the text for ever: MurmurHash3 (32 bits, seed 0), read as signed. It
 * gives an address the same picture and colour on every device.
 */
export const avatarHash = (text: string, count: number): number => Math.abs(murmur3(utf8.encode(text))) % count;

function murmur3(bytes: Uint8Array): number {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  const whole = bytes.length & ~3;
  let hash = 0;
  for (let at = 0; at < whole; at += 4) {
    hash = Math.imul(rotate(hash ^ mix(view.getUint32(at, true)), 13), 5) + 0xe6546b64;
  }
  let rest = 0;
  for (let at = bytes.length - 1; at >= whole; at--) rest = (rest << 8) | bytes[at]!;
  hash ^= mix(rest) ^ bytes.length;

  hash = Math.imul(hash ^ (hash >>> 16), 0x85ebca6b);
  hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35);
  return hash ^ (hash >>> 16);
}

const rotate = (value: number, bits: number) => (value << bits) | (value >>> (32 - bits));
const mix = (block: number) => Math.imul(rotate(Math.imul(block, 0xcc9e2d51), 15), 0x1b873593);
