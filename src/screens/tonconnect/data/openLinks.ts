import type { ConnectQuery } from '@/navigation/params/tonconnect';
import { clientIdOf, requestIn } from './handleConnectDeeplink';

interface OpenLink {
  manifestUrl?: string;
  giveUp(successor?: string): void;
}

/** The requests to connect that came by link or code, and whose screens are open. */
const openLinks = new Set<OpenLink>();

/**
 * A site that asks anew has given up what it asked for before. That one's `giveUp` runs, and gets the client id under which
 * the site waits now. Gives the end of the new request.
 */
export function takePlace(query: ConnectQuery, giveUp: OpenLink['giveUp']): () => void {
  const link = { manifestUrl: requestIn(query)?.manifestUrl, giveUp };
  for (const other of openLinks) {
    if (link.manifestUrl && other.manifestUrl === link.manifestUrl) other.giveUp(clientIdOf(query));
  }
  openLinks.add(link);
  return () => void openLinks.delete(link);
}
