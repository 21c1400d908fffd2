import { utf8 } from '@/ton/bytes';
import { askOwner, type OwnerAnswer } from './browserDevice/askOwner';
import { getEnrolled } from './browserDevice/enrolled';
import { openTable } from './indexedTable';
import type { VaultRead, VaultWrite } from './vault';

interface Item {
  /** No script can read its bytes, this app's neither. Without it the value is lost. */
  key?: CryptoKey;
  nonce: Uint8Array<ArrayBuffer>;
  sealed: ArrayBuffer;
}

const items = openTable<Item>('device', 'vault');
const writeAnswers = ['confirmed', 'cancelled', 'lockedOut'] as const;
const readAnswers: readonly OwnerAnswer[] = [...writeAnswers, 'missing', 'invalidated'];

export async function readVault(name: string): Promise<VaultRead> {
  try {
    const item = await items.get(name);
    if (!item) return { outcome: 'missing' };
    const { key, nonce, sealed } = item;
    if (!key) return { outcome: 'invalidated' };
    needBiometrics();

    const outcome = await askOwner('The app wants to use a key that this device guards.', readAnswers);
    if (outcome === 'confirmed') {
      const value = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: nonce }, key, sealed);
      return { outcome, value: utf8.decode(new Uint8Array(value)) };
    }
    if (outcome === 'missing') await items.delete(name);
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
    if (outcome !== 'confirmed') return { outcome };

    const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
    const nonce = crypto.getRandomValues(new Uint8Array(12));
    const sealed = await crypto.subtle.encrypt(
      { name: 'AES-GCM', iv: nonce },
      key,
      Uint8Array.from(utf8.encode(value)),
    );
    await items.set(name, { key, nonce, sealed });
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
