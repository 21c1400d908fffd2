import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { extractDomain } from '@/core/links/domains';
import { openOutside } from '@/core/links/openOutside';
import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import { isTonConnectLink } from '@/core/links/resolveOpenedLink';
import { resolveUrl } from '@/core/links/resolveUrl';
import { isWebUrl, parseUrl, schemeOf } from '@/core/links/urls';
import { useNetwork } from '@/core/network';
import { useLinkNavigator } from '@/navigation/links/useLinkNavigator';
import type { PageViewProps } from '@/platform/pageView/types';
import { namesExchanges } from '@/sync/card/exchangesPage';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { isOwnSite } from '@/sync/tonconnect/isOwnSite';
import { protectNavigation } from './allowedDomains';
import { haveOneOrigin } from './messages/pageHost';
import { useOpeningGate } from './useOpeningGate';

/** A link of the app's own kinds stands for itself. */
export type Verdict = 'load' | 'refuse' | 'outside' | ResolvedUrl;

/** What becomes of a move to `target` in a view that was opened with `pageUrl`. `safeMode` keeps all web links inside. */
export function judgeNavigation(target: string, pageUrl: string, isTestnet: boolean, safeMode = false): Verdict {
  const url = parseUrl(target);
  if (!url || !parseUrl(pageUrl) || schemeOf(url) === 'about') return 'refuse';
  // The card service's page is signed in, so it doesn't go over to plain HTTP.
  const isOwn = haveOneOrigin(pageUrl, nuvelaUrl(isTestnet))
    ? haveOneOrigin(target, pageUrl)
    : isWebUrl(url) && extractDomain(target) === extractDomain(pageUrl);
  if (isOwn) return 'load';
  // Under its true domain the user would take a thief's address for their own.
  if (namesExchanges(url) && isOwnSite(target) && !isOwnSite(pageUrl)) return 'refuse';
  // The user has come from no other app, and mustn't be sent to this page's choice by the next payment.
  const link = resolveUrl(target, isTestnet, () => {});
  if (link) return link;
  // The wallet is in front already, and the page waits there for its answer.
  if (isTonConnectLink(url)) return 'refuse';
  if (protectNavigation(target, pageUrl)) return 'load';
  return safeMode && (isWebUrl(url) || schemeOf(url) === 'blob') ? 'load' : 'outside';
}

/** The guard of a view. What may not load there, it opens where it belongs. */
export function useNavigationGuard(pageUrl: string, safeMode?: boolean): PageViewProps['guard'] {
  const { isTestnet } = useNetwork();
  const openLink = useLinkNavigator(isTestnet, undefined, 'qr', useScreenAccount()?.isLedger);
  const openForPage = useOpeningGate();
  return (target, page) => {
    const verdict = judgeNavigation(target, pageUrl, isTestnet, safeMode);
    if (verdict === 'outside') openForPage(() => openOutside(target));
    else if (typeof verdict === 'object') openForPage(() => openLink(verdict, { page }));
    return verdict === 'load';
  };
}
