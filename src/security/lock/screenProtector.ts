import { useAtom } from 'jotai';
import { persistedAtom } from '@/core/stores/persistedAtom';
import { sharedStoragePersistence } from '@/core/stores/storage';

const KEY = 'screenProtectorState';

/** Whether screens that ask for it may be kept out of screenshots. */
export const screenProtectorState = persistedAtom(sharedStoragePersistence, KEY, 'boolean', true);

export const useScreenProtectorState = () => useAtom(screenProtectorState);

export const getScreenProtectorState = (): boolean => sharedStoragePersistence.getBoolean(KEY) ?? true;

export const storeScreenProtectorState = (on: boolean): void => sharedStoragePersistence.set(KEY, on);
