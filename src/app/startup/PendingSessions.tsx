import { useEffect } from 'react';
import { flushPending } from '@/screens/browser/data/flushPending';

/** Brings the service up to date with the sessions that were opened and ended while it couldn't be reached. */
export function PendingSessions() {
  useEffect(() => {
    const gone = new AbortController();
    // Only the end of the tree ends them early.
    for (const kind of ['grant', 'revoke'] as const) flushPending(kind, { signal: gone.signal }).catch(() => {});
    return () => gone.abort();
  }, []);
  return null;
}
