import type { ConnectQuery } from '@/navigation/params/tonconnect';
import { clientIdOf, requestIn } from './handleConnectDeeplink';

interface OpenLink {
  manifestUrl?: string;
  /** Under which the site waits for the answer. */
  clientId?: string;
  giveUp(): void;
}

/** The requests to connect that came by link or code, and whose screens are open. */
const openLinks = new Set<OpenLink>();

/**
 * A site that asks anew has given up what it asked for before: that one's `giveUp` runs. Gives the end of the new request,
 * which tells whether another one is left to answer the same client.
 */
export function takePlace(query: ConnectQuery, giveUp: () => void): () => boolean {
  const link = { manifestUrl: requestIn(query)?.manifestUrl, clientId: clientIdOf(query), giveUp };
  const others = [...openLinks];
  openLinks.add(link);
  for (const other of others) {
    if (link.manifestUrl && other.manifestUrl === link.manifestUrl) other.giveUp();
  }
  return () => {
    openLinks.delete(link);
    return [...openLinks].some(({ clientId }) => clientId === link.clientId);
  };
}
