/*
 * Drives a clock by hand: `run` lets pending callbacks and tracked requests settle, then `step`
 * jumps to the earliest timer or the next tick. Requests must go through `tracked`, or time moves
 * on while they are open. Time, timers and ticks are shared, so each `run` carries on where the
 * last one stopped.
 */
import { setImmediate as turn } from 'node:timers/promises';
import type { BackoffClock } from '@/core/calls/backoff';

const START = 1_800_000_000_000;
/** Of simulated time, for one `run`. */
const PATIENCE_MS = 3 * 3_600_000;

/** Time that passes only inside `run`, and only while no request is under way. The chain goes on at each tick. */
export function simulatedTime(random: () => number, tickMs: number, onTick: () => void) {
  let time = START;
  let nextTick = START + tickMs;
  let timers: { at: number; fire(): void }[] = [];
  const clock: BackoffClock & { now(): number } = {
    now: () => time,
    random,
    wait: (milliseconds, signal) =>
      new Promise((resolve) => {
        const fire = () => {
          timers = timers.filter((other) => other !== timer);
          // An abort also ends the wait through `fire`, so it resolves early and doesn't reject.
          signal?.removeEventListener('abort', fire);
          resolve();
        };
        const timer = { at: time + milliseconds, fire };
        timers.push(timer);
        signal?.addEventListener('abort', fire);
      }),
  };

  const underWay = new Set<Promise<unknown>>();
  function tracked<Value>(request: Promise<Value>): Promise<Value> {
    // The caught copy keeps a failed request from rejecting the Promise.all in `run`; the caller
    // still gets the original.
    const done: Promise<unknown> = request.catch(() => {}).then(() => underWay.delete(done));
    underWay.add(done);
    return request;
  }

  function step(): void {
    const [timer] = timers.sort((a, b) => a.at - b.at);
    // With ticks of 400 ms, a timer due at exactly 400 fires after that tick.
    if (timer && timer.at < nextTick) {
      time = timer.at;
      timer.fire();
      return;
    }
    time = nextTick;
    nextTick += tickMs;
    onTick();
  }

  /** Lets time pass until the work is done. */
  async function run<Value>(work: Promise<Value>): Promise<Value> {
    let isDone = false;
    const noteDone = () => {
      isDone = true;
    };
    work.then(noteDone, noteDone);
    for (const limit = time + PATIENCE_MS; ; step()) {
      await turn();
      while (underWay.size > 0) {
        await Promise.all(underWay);
        await turn();
      }
      if (isDone) return work;
      if (time > limit) throw new Error('The work never ends');
    }
  }

  return { clock, tracked, run, pass: (seconds: number) => run(clock.wait(seconds * 1000)) };
}
