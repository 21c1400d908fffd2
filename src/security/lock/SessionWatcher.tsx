import type { NavigationContainerRef, ParamListBase } from '@react-navigation/native';
import { useAtomValue } from 'jotai';
import { useEffect, useEffectEvent } from 'react';
import { AppState, type AppStateStatus } from 'react-native';
import { accountInUseAtom } from '@/core/appState/useScreenAccount';
import { useLockAppWithAuthState } from '@/core/preferences/appLock';
import { isLocked, lock } from '@/navigation/lockGate';
import { isIos } from '@/platform/os';
import { useAppBlur } from './AppBlur';
import { shouldLockApp } from './lock';
import { shownSecretsAtom } from './shownSecrets';

interface SessionWatcherProps {
  navRef: Pick<NavigationContainerRef<ParamListBase>, 'navigate' | 'getRootState'>;
}

/** Puts the blur up when the app leaves the foreground, and the lock screen when it comes back after a while. */
export function SessionWatcher({ navRef }: SessionWatcherProps) {
  const [isLockOn] = useLockAppWithAuthState();
  const hasSecrets = useAtomValue(shownSecretsAtom) > 0;
  const isToCover = isLockOn || hasSecrets;
  const hasWallet = useAtomValue(accountInUseAtom) !== null;
  const { setBlur } = useAppBlur();

  const comeBack = useEffectEvent(() => {
    if (!isLocked(navRef.getRootState()) && hasWallet && shouldLockApp()) lock(navRef);
    // A lock screen that opens now takes the blur down itself, once it covers the rest.
    else setBlur(false);
  });

  useEffect(() => {
    if (!isToCover) {
      setBlur(false);
      return;
    }
    let previous: AppStateStatus = AppState.currentState as AppStateStatus;
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'background' || (state === 'inactive' && isIos)) setBlur(true);
      else if (state === 'active' && previous === 'background') comeBack();
      else setBlur(false);
      previous = state;
    });
    return () => subscription.remove();
  }, [isToCover, setBlur]);
  return null;
}
