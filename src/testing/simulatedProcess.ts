import type { BackoffClock } from '@/core/calls/backoff';
import { type KeyValueStore, sharedStoragePersistence } from '@/core/stores/storage';

type Clock = BackoffClock & { now(): number };

/** One run of the app. What it still does after its end reaches nobody. */
export interface Process {
  /** Aborts at its end. */
  signal: AbortSignal;
  end(): void;
  store: KeyValueStore;
  clock: Clock;
  /** Makes a request. */
  call<Answer>(work: () => Promise<Answer>): Promise<Answer>;
}

/** `isLastStep` is asked before and after each request and each write, and ends the process there. */
export function simulatedProcess(clock: Clock, isLastStep: () => boolean): Process {
  const ending = new AbortController();
  const { signal } = ending;
  const hanging = new Promise<never>(() => {});
  const goesOn = () => {
    if (!signal.aborted && isLastStep()) ending.abort();
    return !signal.aborted;
  };
  const write = (work: () => void) => {
    if (goesOn()) work();
    goesOn();
  };
  const stored = sharedStoragePersistence;
  return {
    signal,
    end: () => ending.abort(),
    store: {
      ...stored,
      set: (key, value) => write(() => stored.set(key, value)),
      delete: (key) => write(() => stored.delete(key)),
    },
    clock: {
      ...clock,
      // A request that hangs still runs into its time-out, by the real clock.
      random: () => (signal.aborted ? 0 : clock.random()),
      async wait(milliseconds, until) {
        await clock.wait(milliseconds, until);
        if (signal.aborted) await hanging;
      },
    },
    async call(work) {
      if (!goesOn()) await hanging;
      try {
        return await work();
      } finally {
        if (!goesOn()) await hanging;
      }
    },
  };
}
