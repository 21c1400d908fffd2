/** What analytics may know of the link that opened the app: where it leads, not what it carries. */
export function linkSource(link: string | null | undefined): string {
  if (!link) return 'none';
  const url = parse(link);
  if (!url) return 'unknown';
  const { protocol, host, pathname, searchParams } = url;
  const campaign = searchParams.get('campaignId');
  // In the app's own schemes the host is the kind of link, and what follows may be a session's key.
  const isWeb = protocol === 'https:' || protocol === 'http:';
  const place = [host, isWeb && pathname.split('/')[1]].filter(Boolean).join('/');
  return `${protocol}//${place}${campaign ? `?${new URLSearchParams({ campaignId: campaign })}` : ''}`;
}

function parse(link: string): URL | undefined {
  try {
    return new URL(link);
  } catch {
    return undefined;
  }
}
