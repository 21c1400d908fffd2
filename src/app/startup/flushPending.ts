/*
 * Posts the waiting keys of one kind one after another and removes those that the service took. A
 * round with a failure throws at its end, which leaves the next attempt to `retry`.
 */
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

/** Tells the service of every session that waits for it. A refused one doesn't hold up the others. */
export function flushPending(kind: keyof typeof lists, signal: AbortSignal, retry: Retry = backoff): Promise<void> {
  const { get, remove } = lists[kind];
  return retry(
    'navigation',
    async () => {
      const errors: unknown[] = [];
      for (const key of get()) {
        // Stands outside the `try`, so that an abort ends the round instead of joining `errors`.
        signal.throwIfAborted();
        try {
          await postToService(`/connect/${kind}`, { key }, z.unknown(), { signal });
          remove(key);
        } catch (error) {
          errors.push(error);
        }
      }
      if (errors.length > 0) throw errors[0];
    },
    { signal },
  );
}
