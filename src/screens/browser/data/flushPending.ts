import { z } from 'zod';
import {
  getPendingGrant,
  getPendingRevoke,
  removePendingGrant,
  removePendingRevoke,
} from '@/core/appState/appReferences';
import { backoff, type Retry } from '@/core/calls/backoff';
import { postToService } from '@/core/service/serviceApi';

const lists = {
  grant: { get: getPendingGrant, remove: removePendingGrant },
  revoke: { get: getPendingRevoke, remove: removePendingRevoke },
};
type Kind = keyof typeof lists;

interface FlushOptions {
  /** This session alone. */
  only?: string;
  /** Ends the attempts, but no request under way: the service might still act on that. */
  signal?: AbortSignal;
  retry?: Retry;
}

/** Tells the service of every session that waits for it. A refused one doesn't hold up the others. */
export function flushPending(kind: Kind, { only, signal, retry = backoff }: FlushOptions = {}): Promise<void> {
  const round = async () => {
    const errors: unknown[] = [];
    for (const key of only === undefined ? lists[kind].get() : [only]) {
      signal?.throwIfAborted();
      await inTurn(key, () => post(kind, key)).catch((error) => errors.push(error));
    }
    if (errors.length > 0) throw errors[0];
  };
  return retry(kind, round, { signal });
}

async function post(kind: Kind, key: string): Promise<void> {
  const { get, remove } = lists[kind];
  if (!get().includes(key)) return;
  await postToService(`/connect/${kind}`, { key }, z.unknown());
  remove(key);
}

const lastOfKey = new Map<string, Promise<void>>();

/** One request at a time for each session, so that no grant overtakes its revocation. */
function inTurn(key: string, request: () => Promise<void>): Promise<void> {
  const turn: Promise<void> = (lastOfKey.get(key) ?? Promise.resolve()).then(request, request).finally(() => {
    if (lastOfKey.get(key) === turn) lastOfKey.delete(key);
  });
  lastOfKey.set(key, turn);
  return turn;
}
