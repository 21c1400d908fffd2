import { useEffect, useEffectEvent } from 'react';
import { onReturn } from '@/core/lifecycle/useAppVisible';
import { isAuthTimedOut } from './lock';

/**
 * For what a passcode has opened, with the app lock on or off: calls back when the app returns so late that somebody else may
 * hold the phone.
 */
export function useLateReturn(close: (() => void) | undefined): void {
  const look = useEffectEvent(() => {
    if (isAuthTimedOut()) close?.();
  });
  useEffect(() => onReturn(() => look()), []);
}
