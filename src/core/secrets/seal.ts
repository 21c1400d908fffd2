import { xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import { randomBytes } from '@noble/hashes/utils.js';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { concatBytes, toHex, utf8 } from '@/ton/bytes';

const NONCE = 24;
/** What sealing adds, in bytes: the nonce and a tag. */
export const SEAL_LENGTH = NONCE + 16;

/** A nonce, then the NaCl secret box of the plaintext. */
export type EncryptedData = Uint8Array;

export function doEncrypt(key: Uint8Array, data: Uint8Array): EncryptedData {
  const nonce = randomBytes(NONCE);
  return concatBytes(nonce, xsalsa20poly1305(key, nonce).encrypt(data));
}

/** Throws when the key is another one, or the bytes are damaged. */
export function doDecrypt(key: Uint8Array, sealed: EncryptedData): Uint8Array {
  try {
    return xsalsa20poly1305(key, sealed.subarray(0, NONCE)).decrypt(sealed.subarray(NONCE));
  } catch {
    throw new Error('Unable to decrypt data');
  }
}

export interface PasscodeKey {
  /** 32 bytes. */
  key: Uint8Array;
  /** 64 hexadecimal digits, which count as text. */
  salt: string;
}

/** Slow on purpose. Without a salt it draws one. */
export async function generateKeyFromPasscode(
  passcode: string,
  salt: string = toHex(randomBytes(32)),
): Promise<PasscodeKey> {
  if (typeof passcode !== 'string') throw new Error('Invalid password');
  return { key: await pbkdf2Sha512(utf8.encode(passcode), utf8.encode(salt), 100_000, 32), salt };
}

export async function doDecryptWithPasscode(
  passcode: string,
  salt: string,
  wrapped: EncryptedData,
): Promise<Uint8Array> {
  const { key } = await generateKeyFromPasscode(passcode, salt);
  return doDecrypt(key, wrapped);
}
