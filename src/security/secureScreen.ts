import { useFocusEffect } from '@react-navigation/native';
import { useAtomValue } from 'jotai';
import { useCallback } from 'react';
import { persistedAtom } from '@/core/persistedAtom';
import { sharedStoragePersistence } from '@/core/storage';
import { isWeb } from '@/platform/os';
import { toggleSecureScreen } from '@/platform/screenCapture';

const KEY = 'screenProtectorState';

/** Whether screens that ask for it may be kept out of screenshots. */
export const screenProtectorState = persistedAtom(sharedStoragePersistence, KEY, 'boolean', true);

export const getScreenProtectorState = (): boolean => sharedStoragePersistence.getBoolean(KEY) ?? true;

export const storeScreenProtectorState = (on: boolean): void => sharedStoragePersistence.set(KEY, on);

/** Keeps the calling screen out of screenshots while it is in front. */
export function useSecureScreen(): void {
  const isOn = useAtomValue(screenProtectorState);
  useFocusEffect(
    useCallback(() => {
      // Some browsers have no idle time to ask for, and none has a flag to set.
      if (isWeb) return;
      const start = isOn ? requestIdleCallback(() => toggleSecureScreen()) : undefined;
      return () => {
        if (start !== undefined) cancelIdleCallback(start);
        toggleSecureScreen(false);
      };
    }, [isOn]),
  );
}
