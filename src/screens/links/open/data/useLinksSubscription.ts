import { hideAsync } from 'expo-splash-screen';
import { useEffect, useEffectEvent, useRef } from 'react';
import { AppState } from 'react-native';
import { CachedLinking } from '@/core/links/cachedLinking';
import type { LinkKind, ResolvedUrl } from '@/core/links/resolvedUrl';
import { resolveOpenedLink } from '@/core/links/resolveOpenedLink';
import { useNetwork } from '@/core/network';
import { isBehindLock, openScreens } from '@/navigation/links/linkContext';
import { useLinkNavigator } from '@/navigation/links/useLinkNavigator';
import { lock } from '@/navigation/lockGate';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { shouldLockApp } from '@/security/lock/lock';

const toastProps = { marginBottom: isIos ? 96 : 16 };

const paymentKinds: ReadonlySet<LinkKind> = new Set<LinkKind>([
  'transaction',
  'jetton-transaction',
  'domain-transfer',
  'domain-jetton-transfer',
  'solana-transfer',
]);

/** In place of a screen's key, while its link is being read. */
const READING = '';

/** Opens the links that reach the app, over the calling home screen. While the app is locked, the newest one waits. */
export function useLinksSubscription({ isLedger = false }: { isLedger?: boolean } = {}): void {
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const dispatch = useLinkNavigator(isTestnet, toastProps, 'link', isLedger);
  /** By link, the screen that it has opened. */
  const payments = useRef(new Map<string, string>());

  /**
   * A second tap on a link opens nothing while the first one's payment is there, under its confirmation too: confirmed once
   * more, it would go out twice.
   */
  async function openPayment(link: string, resolved: ResolvedUrl): Promise<void> {
    const before = openScreens(navigation);
    const last = payments.current.get(link);
    // The confirmation of a hardware wallet takes the place of its form.
    const isThere = before.some(({ key, name }) => key === last || name === 'LedgerSignTransfer');
    if (last === READING || (last && isThere)) return;
    payments.current.set(link, READING);
    await dispatch(resolved);
    const opened = openScreens(navigation).find(({ key }) => !before.some((other) => other.key === key));
    if (opened) payments.current.set(link, opened.key);
    else payments.current.delete(link);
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
      if (paymentKinds.has(resolved.type)) void openPayment(link, resolved);
      else void dispatch(resolved);
    }
    return null;
  });
  useEffect(() => CachedLinking.setListener((link) => take(link)), []);
}
