import { isWebUrl, parseUrl } from '@/core/links/urls';

/** What analytics may know of the link that opened the app: where it leads, not what it carries. */
export function linkSource(link: string | null | undefined): string {
  if (!link) return 'none';
  const url = parseUrl(link);
  if (!url) return 'unknown';
  const { protocol, host, pathname, searchParams } = url;
  const campaign = searchParams.get('campaignId');
  // In the app's own schemes the host is the kind of link, and what follows may be a session's key.
  const place = [host, isWebUrl(url) && pathname.split('/')[1]].filter(Boolean).join('/');
  return `${protocol}//${place}${campaign ? `?${new URLSearchParams({ campaignId: campaign })}` : ''}`;
}
