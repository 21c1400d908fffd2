/*
 * Keeps the user's answer to the terms as one boolean in storage; a refusal is written as false,
 * not deleted.
 */
import { storage } from '@/core/stores/storage';
import { storeIfRoom } from '@/core/stores/storeIfRoom';

const KEY = 'terms_accepted';

/** Nothing when the user was never asked. */
export const isTermsAccepted = (): boolean | undefined => storage.getBoolean(KEY);

export const markAsTermsAccepted = (): void => storeIfRoom(storage, KEY, true);

export const markAsTermsNotAccepted = (): void => storeIfRoom(storage, KEY, false);
