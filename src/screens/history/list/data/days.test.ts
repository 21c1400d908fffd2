/*
 * Checks that `underDays` sorts entries under local days, even out of order.
 */
import { expect, test } from 'vitest';
import { underDays } from './days';

/**
 * Without a zone the string is read as local time, and the result is in seconds.
 */
const at = (local: string) => ({ time: new Date(`2026-03-${local}`).getTime() / 1000 });
const day = (date: string) => at(`${date}T00:00`).time;

test('entries stand under their local days, also out of order, and those without a time under none', () => {
  const [early, late, noon, midnight] = [at('06T00:01'), at('05T23:59:59'), at('06T12:00'), at('05T00:00')];
  expect(underDays([early, late, { time: 0 }, noon, midnight])).toEqual([
    day('06'),
    early,
    noon,
    day('05'),
    late,
    midnight,
  ]);
  expect(underDays([{ time: 0 }])).toEqual([]);
});
