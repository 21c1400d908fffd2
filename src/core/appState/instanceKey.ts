import { randomBytes } from '@noble/hashes/utils.js';
import { toBase64 } from '@/ton/bytes';
import { type KeyPair, keyPairFromSeed } from '@/ton/keys/sign';
import { storage } from '../stores/storage';

/** The app installation's own key pair, made on the first call. */
export const getAppInstanceKeyPair = async (): Promise<KeyPair> =>
  keyPairFromSeed(lastingBytes('app_instance_key', 32));

/** Base64 of 64 random bytes, made on the first call. */
export const getAppKey = async (): Promise<string> => toBase64(lastingBytes('app_key', 64));

function lastingBytes(key: string, length: number): Uint8Array {
  const stored = storage.getBytes(key);
  if (stored?.length === length) return stored;
  const fresh = randomBytes(length);
  storage.set(key, fresh);
  return fresh;
}
