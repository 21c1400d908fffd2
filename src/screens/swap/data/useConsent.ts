import { useState } from 'react';
import { sharedStoragePersistence } from '@/core/stores/storage';
import { storeIfRoom } from '@/core/stores/storeIfRoom';

/** One for each partner. True is stored where the user doesn't want to be asked again. */
export type ConsentKey = 'skip_legal_changelly' | 'skip_legal_neocrypto' | 'skipLegalDeDust';

export const skipsConsent = (key: ConsentKey): boolean => sharedStoragePersistence.getBoolean(key) === true;

export const storeConsent = (key: ConsentKey, skips: boolean): void =>
  storeIfRoom(sharedStoragePersistence, key, skips);

/** Whether this visit has the user's consent, and what gives it. */
export function useConsent(key: ConsentKey) {
  const [isGiven, setGiven] = useState(() => skipsConsent(key));
  return [isGiven, () => setGiven(true)] as const;
}
