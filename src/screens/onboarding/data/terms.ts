import { storage } from '@/core/stores/storage';

const KEY = 'terms_accepted';

/** Nothing when the user was never asked. */
export const isTermsAccepted = (): boolean | undefined => storage.getBoolean(KEY);

export const markAsTermsAccepted = (): void => storage.set(KEY, true);

export const markAsTermsNotAccepted = (): void => storage.set(KEY, false);
