import type { BackoffClock } from '@/core/calls/backoff';
import { askUntilCurrent, type HttpAdapter } from '@/ton/client/http';

/** Milliseconds between attempts at a server that is known to be behind. */
const BEHIND_MS = 500;

/**
 * Asks again when a read is answered with a failing status: that server may not have the block yet that another has just named.
 * One that is further behind names an older block itself, and is waited for. A POST goes out once. The client's time-out runs
 * over all attempts, and its signal ends them.
 */
export const repeatReads =
  (ask: HttpAdapter, wait: BackoffClock['wait']): HttpAdapter =>
  async (url, init) => {
    if (init.method !== 'GET') return ask(url, init);
    const signal = init.signal ?? undefined;
    const read = () => ask(url, init);
    let answer = await askUntilCurrent(read, ({ ok }) => ok, wait, signal);

    const [, endpoint, seqno] = /^(.*\/block)\/(\d+)/.exec(url) ?? [];
    while (seqno && !answer.ok && !signal?.aborted) {
      const latest = await ask(`${endpoint}/latest`, init);
      const newest = latest.ok && (await latest.json().catch(() => null))?.last?.seqno;
      if (typeof newest !== 'number') break;
      const isBehind = newest < Number(seqno);
      if (isBehind) await wait(BEHIND_MS, signal);
      answer = await read();
      if (!isBehind) break;
    }
    return answer;
  };
