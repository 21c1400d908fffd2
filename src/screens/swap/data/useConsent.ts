import { useState } from 'react';
import { captureError } from '@/core/log';
import { sharedStoragePersistence } from '@/core/stores/storage';

/** One for each partner. True is stored where the user doesn't want to be asked again. */
export type ConsentKey = 'skip_legal_changelly' | 'skip_legal_neocrypto' | 'skipLegalDeDust';

export const skipsConsent = (key: ConsentKey): boolean => sharedStoragePersistence.getBoolean(key) === true;

export function storeConsent(key: ConsentKey, skips: boolean): void {
  try {
    sharedStoragePersistence.set(key, skips);
  } catch (error) {
    captureError(error, 'ConfirmLegal:store');
  }
}

/** Whether this visit has the user's consent, and what gives it. */
export function useConsent(key: ConsentKey) {
  const [isGiven, setGiven] = useState(() => skipsConsent(key));
  return [isGiven, () => setGiven(true)] as const;
}
