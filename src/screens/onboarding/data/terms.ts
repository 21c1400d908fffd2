import { captureError } from '@/core/log';
import { storage } from '@/core/stores/storage';

const KEY = 'terms_accepted';

/** Nothing when the user was never asked. */
export const isTermsAccepted = (): boolean | undefined => storage.getBoolean(KEY);

export const markAsTermsAccepted = (): void => store(true);

export const markAsTermsNotAccepted = (): void => store(false);

/** A full device asks again the next time. */
function store(isAccepted: boolean): void {
  try {
    storage.set(KEY, isAccepted);
  } catch (error) {
    captureError(error, 'terms:store');
  }
}
