/*
 * Drives the gate on a fake clock with a row of requests, and checks which of them were opened.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { createOpeningGate } from './useOpeningGate';

afterEach(() => vi.useRealTimers());

it('opens one thing at a time, in sight, and nothing for a page that keeps asking', async () => {
  vi.useFakeTimers();
  const gate = createOpeningGate();
  const opened: string[] = [];
  const ask = (name: string, isInSight: boolean, thenWait: number, takes = 0) => {
    gate(isInSight, () => new Promise((done) => opened.push(name) && setTimeout(done, takes)));
    return vi.advanceTimersByTimeAsync(thenWait);
  };

  // 'slow' runs from 10 to 110 ms, so the request at 20 is refused. Those at 2020, 3520 and 5020
  // are refused too, and each starts the quiet time anew; at 7020 exactly 2000 ms have passed, and
  // the gate opens.
  await ask('first', true, 10);
  await ask('slow', true, 10, 100);
  await ask('meanwhile', true, 2000);
  await ask('covered', false, 1500);
  await ask('again', true, 1500);
  await ask('and again', true, 2000);
  await ask('after a pause', true, 0);
  expect(opened).toEqual(['first', 'slow', 'after a pause']);
});
