const bare = (url: string) => url.replace(/\/$/, '');

/**
 * The app that a page belongs to: the one whose own URL it is, else the first whose URL it continues with a path, a query or
 * a fragment. A longer host name or a port is no continuation.
 */
export function matchApp<App extends { url: string }>(apps: readonly App[], url: string): App | null {
  const page = bare(url);
  const continues = (own: string) => page.startsWith(own) && /[/?#]/.test(page.charAt(own.length));
  return (
    apps.find((app) => app.url === url) ??
    apps.find((app) => bare(app.url) === page) ??
    apps.find((app) => continues(bare(app.url))) ??
    null
  );
}
