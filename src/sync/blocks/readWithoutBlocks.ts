import { realClock } from '@/core/calls/backoff';
import type { Network } from '@/core/network';
import { lastBlock } from './lastBlock';
import { touchAllAccountsOnce } from './touchAccounts';

const PAUSE_MS = 30_000;
/** A stream falls silent for all phones at the same moment. */
const SPREAD_MS = 5000;

/** Reads account data now and again, for as long as no block says what changed. Gives the end of that. */
export function readWithoutBlocks(network: Network, { wait, random } = realClock): () => void {
  const stopped = new AbortController();
  const { signal } = stopped;
  const run = async () => {
    for (let pause = 0; !signal.aborted; pause = PAUSE_MS) {
      await wait(pause + random() * SPREAD_MS, signal);
      // A server in trouble hears this one question, and not one for each answer.
      const isReached = !signal.aborted && (await lastBlock(network).catch(() => undefined)) !== undefined;
      if (isReached && !signal.aborted) await touchAllAccountsOnce(signal);
    }
  };
  run();
  return () => stopped.abort();
}
