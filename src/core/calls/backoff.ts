import { errorText, logger, warn } from '../log';
import { sanitizeErrorData } from '../sanitizeErrorData';

interface CommonOptions {
  /** Waits are spread evenly from 0 to this many milliseconds. */
  maxDelay?: number;
  maxFailureCount?: number;
  onError?: (name: string, error: unknown, failureCount: number) => void;
  clock?: BackoffClock;
}

interface FailableOptions extends CommonOptions {
  /** True for errors that no further attempt can mend. */
  failTrigger?: (error: unknown) => boolean;
  logErrors?: boolean;
}

export interface BackoffClock {
  random(): number;
  /** Ends after `milliseconds`, or at once when the signal aborts. */
  wait(milliseconds: number, signal?: AbortSignal): Promise<void>;
}

/** Runs a step until it yields a value. An aborted signal ends the retries with its reason. */
export type Retry = <Value>(
  name: string,
  step: () => Promise<Value> | Value,
  options?: { signal?: AbortSignal },
) => Promise<Value>;

export const realClock: BackoffClock = {
  random: Math.random,
  wait: (milliseconds, signal) =>
    new Promise((resolve) => {
      const end = () => {
        clearTimeout(timer);
        signal?.removeEventListener('abort', end);
        resolve();
      };
      const timer = setTimeout(end, milliseconds);
      signal?.addEventListener('abort', end);
    }),
};

/** Retries for ever. */
export function createBackoff(options: CommonOptions = {}): Retry {
  const { maxDelay = 5000, maxFailureCount = 50, onError, clock = realClock } = options;
  return retrying({ maxDelay, clock }, (name, error, failures) =>
    onError?.(name, error, Math.min(failures, maxFailureCount)),
  );
}

/** Gives up after `maxFailureCount` attempts and raises the last error. */
export function createBackoffFailable(options: FailableOptions = {}): Retry {
  const { maxDelay = 10000, maxFailureCount = 50, failTrigger, logErrors, onError, clock = realClock } = options;
  return retrying({ maxDelay, clock }, (name, error, failures) => {
    if (failTrigger?.(error)) throw error;
    if (failures >= maxFailureCount) {
      if (logErrors) warn(`${name}: max failure count reached`);
      throw error;
    }
    if (logErrors) warn(`${name}: ${sanitizeErrorData(errorText(error))}`);
    onError?.(name, error, failures);
  });
}

/** Ends when `onFailure` raises an error. */
function retrying(
  { maxDelay, clock }: { maxDelay: number; clock: BackoffClock },
  onFailure: (name: string, error: unknown, failures: number) => void,
): Retry {
  return async (name, step, { signal } = {}) => {
    for (let failures = 1; ; failures++) {
      signal?.throwIfAborted();
      try {
        return await step();
      } catch (error) {
        signal?.throwIfAborted();
        onFailure(name, error, failures);
      }
      await clock.wait(Math.round(clock.random() * maxDelay), signal);
    }
  };
}

/** Retries for ever with waits of 0 to 5 seconds. For remote reads; never for a signed payment. */
export const backoff = createBackoff({ onError: (name, error) => logger(name).warn(errorText(error)) });
