import { useEffect } from 'react';
import { Keyboard } from 'react-native';
import { isWeb } from '@/platform/os';

/** For a view that an overlay covers: typing ends there, and neither the focus nor a screen reader gets in. */
export function useOutOfReach(isCovered: boolean) {
  useEffect(() => {
    if (isCovered) Keyboard.dismiss();
  }, [isCovered]);
  return outOfReach(isCovered);
}

/** The same for a view beside the window, whose coming and going ends no typing. */
export const outOfReach = (isOut: boolean) => (isWeb ? { inert: isOut } : { 'aria-hidden': isOut });
