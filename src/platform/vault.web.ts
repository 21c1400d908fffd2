/*
 * Plays a phone's secure store in a browser. Items lie wrapped in a table, and a question to the
 * owner decides how each read or write ends. A read unwraps its item only after a yes, and a write
 * wraps and stores only after one. Errors come back as the outcome 'failed', so callers of these
 * two needn't catch.
 */
import { utf8 } from '@/ton/bytes';
import { askOwner, type OwnerAnswer } from './browserDevice/askOwner';
import { getEnrolled } from './browserDevice/enrolled';
import { unwrap, type Wrapped, wrap } from './browserDevice/wrap';
import { openTable } from './indexedTable';
import type { VaultRead, VaultWrite } from './vault';

/** One that is invalidated has lost its key. */
type Item = Omit<Wrapped, 'key'> & Partial<Wrapped>;

const items = openTable<Item>('device', 'vault');
/**
 * A write can't find its item missing or invalidated, so only reads offer those answers. `as
 * const` keeps the three literal types, which `VaultWrite` needs.
 */
const writeAnswers = ['confirmed', 'cancelled', 'lockedOut'] as const;
const readAnswers: readonly OwnerAnswer[] = [...writeAnswers, 'missing', 'invalidated'];

export async function readVault(name: string): Promise<VaultRead> {
  try {
    const item = await items.get(name);
    if (!item) return { outcome: 'missing' };
    const { key, nonce, sealed } = item;
    // Like a missing item, one without a key is reported before the owner is asked anything, and
    // whether or not biometrics are enrolled.
    if (!key) return { outcome: 'invalidated' };
    needBiometrics();

    const outcome = await askOwner('The app wants to use a key that this device guards.', readAnswers);
    if (outcome === 'confirmed') return { outcome, value: utf8.decode(await unwrap({ key, nonce, sealed })) };
    // The answer is made true in the table: the next read finds no item, and says 'missing'
    // without asking.
    if (outcome === 'missing') await items.delete(name);
    // Stored again without its key, so that later reads stop at the check for one above.
    if (outcome === 'invalidated') await items.set(name, { nonce, sealed });
    return { outcome };
  } catch (error) {
    return { outcome: 'failed', error };
  }
}

export async function writeVault(name: string, value: string): Promise<VaultWrite> {
  try {
    needBiometrics();
    const outcome = await askOwner('The app wants this device to guard a key.', writeAnswers);
    // After a refusal, an item already stored under this name stays as it was.
    if (outcome !== 'confirmed') return { outcome };

    await items.set(name, await wrap(utf8.encode(value)));
    return { outcome };
  } catch (error) {
    return { outcome: 'failed', error };
  }
}

export const deleteFromVault = (name: string): Promise<void> => items.delete(name);

/** As on Android, which guards the items with biometrics alone. */
function needBiometrics(): void {
  if (getEnrolled().enrolled !== 'biometric') throw new Error('No biometrics are enrolled');
}
