import { storage } from '@/core/stores/storage';

/** The id of the partner's invitation. */
export const DOGS_INVITATION = 'dogs';

export const isDogsRefKey = 'dogsRef';

/** Whether the last invitation link was the partner's. */
export const getDogsRef = (): boolean => storage.getBoolean(isDogsRefKey) ?? false;

export const setDogsRef = (isDogs: boolean): void => storage.set(isDogsRefKey, isDogs);
