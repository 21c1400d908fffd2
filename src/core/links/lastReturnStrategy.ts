import { z } from 'zod';
import { readJson, storage } from '../stores/storage';
import { storeIfRoom } from '../stores/storeIfRoom';

const KEY = 'connectLastReturnStrategy';
const VALID_MS = 60_000;

/** Remembers for a minute how to return to the web app that has brought the wallet to the front. */
export const setLastReturnStrategy = (strategy: string): void =>
  storeIfRoom(storage, KEY, JSON.stringify({ at: Date.now(), strategy }));

export function getLastReturnStrategy(): string | null {
  const last = readJson(storage, KEY, z.object({ at: z.number(), strategy: z.string() }));
  return last && Date.now() - last.at <= VALID_MS ? last.strategy : null;
}

export const clearLastReturnStrategy = (): void => storage.delete(KEY);
