/** PBKDF2 with HMAC-SHA512, off the page's own thread. */
export async function pbkdf2Sha512(
  password: Uint8Array,
  salt: Uint8Array,
  rounds: number,
  length: number,
): Promise<Uint8Array> {
  // The imported key can't be exported again, and serves only to derive bits.
  const key = await crypto.subtle.importKey('raw', Uint8Array.from(password), 'PBKDF2', false, ['deriveBits']);
  const algorithm = { name: 'PBKDF2', hash: 'SHA-512', salt: Uint8Array.from(salt), iterations: rounds };
  // Web Crypto counts in bits: a `length` of 32 asks for 256.
  return new Uint8Array(await crypto.subtle.deriveBits(algorithm, key, length * 8));
}
