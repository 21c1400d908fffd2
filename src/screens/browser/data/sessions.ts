import {
  addConnectionReference,
  addPendingGrant,
  addPendingRevoke,
  type ConnectionReference,
  removeConnectionReference,
  removePendingGrant,
} from '@/core/appState/appReferences';
import type { Retry } from '@/core/calls/backoff';
import { flushPending } from './flushPending';

// Sessions of the older sign-in protocol. What the service hasn't heard when the app stops, it is told at the next start.

/** Notes a sign-in at once. Ends when the service has granted it, or when it has been revoked. */
export function grantSession({ key, name, url }: Omit<ConnectionReference, 'date'>, retry?: Retry): Promise<void> {
  addConnectionReference(key, name, url, Date.now());
  addPendingGrant(key);
  return flushPending('grant', { only: key, retry });
}

/** Forgets a sign-in at once, and with it a grant that still waits. Ends when the service knows. */
export function revokeSession(key: string, retry?: Retry): Promise<void> {
  removePendingGrant(key);
  addPendingRevoke(key);
  removeConnectionReference(key);
  return flushPending('revoke', { only: key, retry });
}

/** The sessions of one web app. */
export interface ConnectionGroup {
  name: string;
  url: string;
  keys: string[];
}

/** One group for each address, whatever its capitals, named after its newest session. The newest comes first. */
export function groupConnections(references: readonly ConnectionReference[]): ConnectionGroup[] {
  const groups = new Map<string, ConnectionGroup>();
  for (const { key, name, url } of [...references].sort((a, b) => b.date - a.date)) {
    const group = groups.get(url.toLowerCase());
    if (group) group.keys.push(key);
    else groups.set(url.toLowerCase(), { name, url, keys: [key] });
  }
  return [...groups.values()];
}
