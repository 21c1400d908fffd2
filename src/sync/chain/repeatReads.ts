import type { BackoffClock } from '@/core/calls/backoff';
import { CATCH_UP_MS, type HttpAdapter } from '@/ton/client/http';

/**
 * Asks again when a read is answered with a failing status: that server may not have the block yet that another has just named.
 * A POST goes out once. The client's time-out runs over all attempts, and its signal ends them.
 */
export const repeatReads =
  (ask: HttpAdapter, wait: BackoffClock['wait']): HttpAdapter =>
  async (url, init) => {
    let answer = await ask(url, init);
    for (const pause of init.method === 'GET' ? CATCH_UP_MS : []) {
      if (answer.ok) break;
      await wait(pause, init.signal ?? undefined);
      if (init.signal?.aborted) break;
      answer = await ask(url, init);
    }
    return answer;
  };
