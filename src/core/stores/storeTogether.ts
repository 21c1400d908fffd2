import { z } from 'zod';
import { captureError } from '../log';
import { readJson, storage } from './storage';

const KEY = 'store-together';
const valuesSchema = z.record(z.string(), z.union([z.string(), z.number()]));
type Values = z.infer<typeof valuesSchema>;

/**
 * Writes several values of the default store, all or none: also when the process ends, or the device is full, between two
 * of them. They go into a journal first, and count from then on. Raises only when nothing has changed.
 */
export function storeTogether(values: Values): void {
  const journal = { ...readJournal(), ...values };
  storage.set(KEY, JSON.stringify(journal));
  try {
    for (const [key, value] of Object.entries(journal)) storage.set(key, value);
    storage.delete(KEY);
  } catch (error) {
    captureError(error, 'storeTogether:finish');
  }
}

/** Carries out a journal that an earlier run has left. */
export function finishStoring(): void {
  if (readJournal()) storeTogether({});
}

/** Such values are read through this: the journal's word comes before the store's. */
export const storedTogether = {
  getString(key: string): string | undefined {
    const value = readJournal()?.[key];
    return typeof value === 'string' ? value : storage.getString(key);
  },
  getNumber(key: string): number | undefined {
    const value = readJournal()?.[key];
    return typeof value === 'number' ? value : storage.getNumber(key);
  },
};

const readJournal = () => readJson(storage, KEY, valuesSchema);
