import { useEffect, useRef } from 'react';
import { useTypedNavigation } from './typedNavigation';

/**
 * For a screen that hands a choice back: closes it, and tells the opener once it has gone. The first choice counts.
 */
export function useHandBack(): (tell: () => void) => void {
  const { goBack } = useTypedNavigation();
  const chosen = useRef<() => void>(undefined);
  useEffect(() => () => chosen.current?.(), []);
  return (tell) => {
    if (chosen.current) return;
    chosen.current = tell;
    goBack();
  };
}
