import { extractDomain, isSafeDomain } from '@/core/links/domains';
import { openOutside } from '@/core/links/openOutside';
import { parseUrl, schemeOf } from '@/core/links/urls';
import { openWithInApp } from '@/navigation/links/openWithInApp';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { haveOneOrigin, isOwnPage, type PageHost } from './pageHost';

/** Opens a link that the page at `address` asks for. The card service may name any, others the messenger and safe domains. */
export function safelyOpenUrl(link: string, address: string, host: PageHost): void {
  const url = parseUrl(link);
  if (!url) return;
  const isCardPage = isOwnPage(address, host) && haveOneOrigin(address, nuvelaUrl(host.isTestnet));
  if (isCardPage) openOutside(link);
  else if (schemeOf(url) === 'tg') host.openForPage(() => openOutside(link));
  else if (isSafeDomain(extractDomain(link))) host.openForPage(() => openWithInApp(link));
}
