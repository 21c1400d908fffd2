/*
 * Turns the native library's callback into a promise that gives `length` bytes or rejects.
 */
import { pbkdf2 } from 'react-native-quick-crypto';

/** PBKDF2 with HMAC-SHA512, off the app's own thread. */
export function pbkdf2Sha512(
  password: Uint8Array,
  salt: Uint8Array,
  rounds: number,
  length: number,
): Promise<Uint8Array> {
  return new Promise((resolve, reject) => {
    pbkdf2(password, salt, rounds, length, 'sha512', (error, key) => {
      // Copied, so that callers get a plain `Uint8Array` and not the library's `Buffer`.
      if (key) resolve(Uint8Array.from(key));
      else reject(error ?? new Error('No key was derived'));
    });
  });
}
