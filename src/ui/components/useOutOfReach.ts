import { useEffect } from 'react';
import { Keyboard } from 'react-native';
import { isWeb } from '@/platform/os';

/** For a view that an overlay covers: typing ends there, and neither the focus nor a screen reader gets in. */
export function useOutOfReach(isCovered: boolean) {
  useEffect(() => {
    if (isCovered) Keyboard.dismiss();
  }, [isCovered]);
  return isWeb ? { inert: isCovered } : { 'aria-hidden': isCovered };
}
