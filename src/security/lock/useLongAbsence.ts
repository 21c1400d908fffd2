import { useEffect, useEffectEvent } from 'react';
import { AppState } from 'react-native';
import { startCounting } from '@/sync/blocks/chainClock';
import { TIMEOUT_MS } from './lock';

/**
 * For secret words and whatever a passcode has opened, with the app lock on or off: calls back when the app returns so late
 * that somebody else may hold the phone, with how long it was away, in milliseconds.
 */
export function useLongAbsence(close: ((away: number) => void) | undefined): void {
  const end = useEffectEvent((away: number) => close?.(away));
  useEffect(() => {
    let sinceLeft: (() => number) | undefined;
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'background') sinceLeft = startCounting();
      if (state !== 'active' || !sinceLeft) return;
      const away = sinceLeft();
      if (away > TIMEOUT_MS) end(away);
      sinceLeft = undefined;
    });
    return () => subscription.remove();
  }, []);
}
