import { useFocusEffect } from '@react-navigation/native';
import { useAtomValue } from 'jotai';
import { useCallback } from 'react';
import { isWeb } from '@/platform/os';
import { toggleSecureScreen } from '@/platform/screenCapture';
import { screenProtectorState } from './screenProtector';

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
