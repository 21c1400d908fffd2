import { type BackoffClock, realClock } from './backoff';

/** What the work gives, or undefined if that takes longer than so many milliseconds. The work itself goes on. */
export async function within<Value>(
  milliseconds: number,
  work: Promise<Value>,
  clock: Pick<BackoffClock, 'wait'> = realClock,
): Promise<Value | undefined> {
  const end = new AbortController();
  try {
    return await Promise.race([work, clock.wait(milliseconds, end.signal).then(() => undefined)]);
  } finally {
    end.abort();
  }
}
