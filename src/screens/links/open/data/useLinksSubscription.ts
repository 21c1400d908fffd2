import { hideAsync } from 'expo-splash-screen';
import { useEffect, useEffectEvent } from 'react';
import { AppState } from 'react-native';
import { CachedLinking } from '@/core/links/cachedLinking';
import { resolveOpenedLink } from '@/core/links/resolveOpenedLink';
import { useNetwork } from '@/core/network';
import { isBehindLock } from '@/navigation/links/linkContext';
import { useLinkNavigator } from '@/navigation/links/useLinkNavigator';
import { lock } from '@/navigation/lockGate';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { shouldLockApp } from '@/security/lock/lock';

const toastProps = { marginBottom: isIos ? 96 : 16 };

/** Opens the links that reach the app, over the calling home screen. While the app is locked, the newest one waits. */
export function useLinksSubscription({ isLedger = false }: { isLedger?: boolean } = {}): void {
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const dispatch = useLinkNavigator(isTestnet, toastProps, 'link', isLedger);

  const take = useEffectEvent((link: string) => {
    if (isBehindLock(navigation)) return link;
    if (shouldLockApp()) {
      // An app that comes back from the background gets its unlock screen anyway.
      if (AppState.currentState !== 'background') lock(navigation);
      return link;
    }
    const resolved = resolveOpenedLink(link, isTestnet);
    if (resolved) {
      hideAsync().catch(() => {});
      void dispatch(resolved, { link });
    }
    return null;
  });
  useEffect(() => CachedLinking.setListener((link) => take(link)), []);
}
