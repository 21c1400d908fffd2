import { useAtom } from 'jotai';
import { persistedAtom } from '../stores/persistedAtom';
import { sharedStoragePersistence } from '../stores/storage';

const lockKey = 'lockAppWithAuthState';

/** Whether the app asks who is there when it starts, and when it comes back after a while. */
export const lockAppWithAuthState = persistedAtom(sharedStoragePersistence, lockKey, 'boolean', false, {
  mustBeStored: true,
});

export const useLockAppWithAuthState = () => useAtom(lockAppWithAuthState);

export const getLockAppWithAuthState = (): boolean => sharedStoragePersistence.getBoolean(lockKey) === true;
