import { useAtomValue } from 'jotai';
import { persistedAtom } from '../stores/persistedAtom';
import { rootStore } from '../stores/rootStore';
import { storage } from '../stores/storage';

/** The id of the partner's invitation. */
export const DOGS_INVITATION = 'dogs';

export const isDogsRefKey = 'dogsRef';

/** Whether the last invitation link was the partner's. */
export const dogsRefAtom = persistedAtom(storage, isDogsRefKey, 'boolean', false);

export const useDogsRef = (): boolean => useAtomValue(dogsRefAtom);
export const getDogsRef = (): boolean => rootStore().get(dogsRefAtom);
export const setDogsRef = (isDogs: boolean): void => rootStore().set(dogsRefAtom, isDogs);
