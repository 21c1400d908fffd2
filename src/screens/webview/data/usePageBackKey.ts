import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { onBackKey } from '@/platform/backKey';
import { useIsPasscodeAsked } from '@/security/keys/KeysAuthProvider';

/**
 * Hears the back key while the screen is in front and asks for no passcode; true consumes it. Unlike `useBackKey` it
 * lets the screen's own buttons close it.
 */
export function usePageBackKey(listener: () => boolean): void {
  const isFocused = useIsFocused();
  const isPasscodeAsked = useIsPasscodeAsked();
  const hear = useEffectEvent(listener);
  useEffect(() => (isFocused && !isPasscodeAsked ? onBackKey(() => hear()) : undefined), [isFocused, isPasscodeAsked]);
}
