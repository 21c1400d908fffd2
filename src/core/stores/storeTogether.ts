import { z } from 'zod';
import { readJson, storage } from './storage';

const KEY = 'store-together';
const valuesSchema = z.record(z.string(), z.union([z.string(), z.number()]));

/** Writes several values of the default store, all or none: also when the process ends between two of them. */
export function storeTogether(values: z.infer<typeof valuesSchema>): void {
  storage.set(KEY, JSON.stringify(values));
  finishStoring();
}

/** Whoever reads such values calls it first. */
export function finishStoring(): void {
  const values = readJson(storage, KEY, valuesSchema);
  if (!values) return;
  for (const [key, value] of Object.entries(values)) storage.set(key, value);
  storage.delete(KEY);
}
