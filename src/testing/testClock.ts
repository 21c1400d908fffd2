import type { After } from '@/core/calls/after';

/** Timers for tests, which run when the test says that time has passed. */
export function testClock() {
  let now = 0;
  const timers = new Set<{ at: number; run: () => void }>();
  const after: After = (ms, run) => {
    const timer = { at: now + ms, run };
    timers.add(timer);
    return () => timers.delete(timer);
  };
  const pass = (ms: number) => {
    now += ms;
    for (const timer of timers) if (timer.at <= now && timers.delete(timer)) timer.run();
  };
  return { after, pass };
}
