import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';

/** Lower-case hexadecimal text. */
export const toHex = (bytes: Uint8Array): string => bytesToHex(bytes);

/** Reads hexadecimal text of either case; throws on anything else. */
export const fromHex = (text: string): Uint8Array => hexToBytes(text);

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
const CODES = Uint8Array.from(ALPHABET, (letter) => letter.charCodeAt(0));
const PADDING = 61;
const SEXTETS = new Uint8Array(128).fill(255);
CODES.forEach((code, sextet) => {
  SEXTETS[code] = sextet;
});
SEXTETS[45] = 62; // '-' and '_' of the URL-safe alphabet
SEXTETS[95] = 63;

/** Standard Base64 with padding. */
export function toBase64(bytes: Uint8Array): string {
  const codes = new Uint8Array(Math.ceil(bytes.length / 3) * 4);
  let at = 0;
  for (let i = 0; i < bytes.length; i += 3) {
    const word = (bytes[i]! << 16) | ((bytes[i + 1] ?? 0) << 8) | (bytes[i + 2] ?? 0);
    codes[at++] = CODES[word >> 18]!;
    codes[at++] = CODES[(word >> 12) & 63]!;
    codes[at++] = i + 1 < bytes.length ? CODES[(word >> 6) & 63]! : PADDING;
    codes[at++] = i + 2 < bytes.length ? CODES[word & 63]! : PADDING;
  }
  return decoder.decode(codes);
}

/** Standard Base64 in the URL-safe alphabet, without padding. */
export const toUrlSafe = (base64: string): string =>
  base64.replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');

let fastDecoder: ((text: string) => Uint8Array) | undefined;
/** Below this length, the way to another decoder and back costs more than it saves. */
const LONG_TEXT = 128;
const WELL_FORMED = /^[\w+/-]*={0,2}$/;

/** For engines on which the loop of `fromBase64` is slow. The decoder reads both alphabets, with or without padding. */
export function setBase64Decoder(decode: (text: string) => Uint8Array): void {
  fastDecoder = decode;
}

/** Reads standard and URL-safe Base64, with or without padding; throws on anything else. */
export function fromBase64(text: string): Uint8Array {
  let length = text.length;
  if (length % 4 === 0 && text.endsWith('=')) length -= text.endsWith('==') ? 2 : 1;
  if (length % 4 === 1) throw new Error('Invalid Base64 text');
  // Such decoders skip blanks and misread letters beyond ASCII, which we refuse.
  if (fastDecoder && length >= LONG_TEXT && text[length - 1] !== '=' && WELL_FORMED.test(text))
    return fastDecoder(text);

  const bytes = new Uint8Array(Math.floor((length * 3) / 4));
  let at = 0;
  let word = 0;
  for (let i = 0; i < length; i++) {
    const sextet = SEXTETS[text.charCodeAt(i)] ?? 255;
    if (sextet === 255) throw new Error('Invalid Base64 text');
    word = (word << 6) | sextet;
    if (i % 4 > 0) bytes[at++] = word >> (6 - 2 * (i % 4));
  }
  return bytes;
}

export function concatBytes(...parts: readonly Uint8Array[]): Uint8Array {
  const joined = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let at = 0;
  for (const part of parts) {
    joined.set(part, at);
    at += part.length;
  }
  return joined;
}

export function equalBytes(a: Uint8Array, b: Uint8Array): boolean {
  if (a.length !== b.length) return false;
  for (let i = 0; i < a.length; i++) if (a[i] !== b[i]) return false;
  return true;
}

const encoder = new TextEncoder();
const decoder = new TextDecoder('utf-8', { ignoreBOM: true });

export const utf8 = {
  encode: (text: string): Uint8Array => encoder.encode(text),
  /** Ill-formed bytes become U+FFFD, and a byte order mark stays. */
  decode: (bytes: Uint8Array): string => decoder.decode(bytes),
};
