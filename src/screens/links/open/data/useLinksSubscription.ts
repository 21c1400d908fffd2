import { hideAsync } from 'expo-splash-screen';
import { useEffect, useEffectEvent, useRef } from 'react';
import { AppState } from 'react-native';
import { CachedLinking } from '@/core/links/cachedLinking';
import type { LinkKind, ResolvedUrl } from '@/core/links/resolvedUrl';
import { resolveOpenedLink } from '@/core/links/resolveOpenedLink';
import { useNetwork } from '@/core/network';
import { isBehindLock, screenKeys } from '@/navigation/links/linkContext';
import { useLinkNavigator } from '@/navigation/links/useLinkNavigator';
import { lock } from '@/navigation/lockGate';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { shouldLockApp } from '@/security/lock/lock';

const toastProps = { marginBottom: isIos ? 96 : 16 };

const payments: ReadonlySet<LinkKind> = new Set<LinkKind>([
  'transaction',
  'jetton-transaction',
  'domain-transfer',
  'domain-jetton-transfer',
  'solana-transfer',
]);

/** A link that asks for a payment, with the screen that it has opened. That is absent while the link is being read. */
interface Asked {
  link: string;
  screen?: string;
}

/** Opens the links that reach the app, over the calling home screen. While the app is locked, the newest one waits. */
export function useLinksSubscription({ isLedger = false }: { isLedger?: boolean } = {}): void {
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const dispatch = useLinkNavigator(isTestnet, toastProps, 'link', isLedger);
  const asked = useRef<Asked>(null);

  /** A second tap on a link opens nothing over the first one's payment: confirmed there too, it would go out twice. */
  async function openPayment(link: string, resolved: ResolvedUrl): Promise<void> {
    const before = screenKeys(navigation);
    const last = asked.current;
    if (last?.link === link && (!last.screen || last.screen === before.at(-1))) return;
    const current: Asked = { link };
    asked.current = current;
    await dispatch(resolved);
    const opened = screenKeys(navigation).at(-1);
    if (opened && !before.includes(opened)) current.screen = opened;
    else if (asked.current === current) asked.current = null;
  }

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
      if (payments.has(resolved.type)) void openPayment(link, resolved);
      else void dispatch(resolved);
    }
    return null;
  });
  useEffect(() => CachedLinking.setListener((link) => take(link)), []);
}
