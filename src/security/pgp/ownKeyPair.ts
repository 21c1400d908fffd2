import { z } from 'zod';
import { storage } from '@/core/stores/storage';
import { fromBase64, toBase64, utf8 } from '@/ton/bytes';
import { decryptData } from '../keys/appKey';
import { generatePGPKeyPair, type PGPKeyPair } from './message';
import { sealForDevice } from './sealForDevice';

/** One pair for the whole device, sealed under the application key. */
const KEY = 'pgp-keypair-encrypted';

const pairSchema = z.object({ privateKey: z.string(), publicKey: z.string(), passphrase: z.string() });

export async function savePGPKeyPair(pair: PGPKeyPair, passcode?: string): Promise<void> {
  storage.set(KEY, toBase64(await sealForDevice(utf8.encode(JSON.stringify(pair)), passcode)));
}

/** In place of the pair that was there. */
export async function generateAndSavePGPKeyPair(passcode?: string): Promise<PGPKeyPair> {
  const pair = await generatePGPKeyPair();
  await savePGPKeyPair(pair, passcode);
  return pair;
}

export const hasPGPKeyPair = (): boolean => storage.getString(KEY) !== undefined;

/** Null when there is no pair, and when it doesn't open. */
export async function loadPGPKeyPair(passcode?: string): Promise<PGPKeyPair | null> {
  const sealed = storage.getString(KEY);
  if (sealed === undefined) return null;
  try {
    return pairSchema.parse(JSON.parse(utf8.decode(await decryptData(fromBase64(sealed), passcode))));
  } catch {
    return null;
  }
}

export const deletePGPKeyPair = (): void => storage.delete(KEY);
