import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const at = (...parts: [year: number, month: number, day: number, hour?: number, minute?: number]) =>
  new Date(parts[0], parts[1] - 1, ...parts.slice(2)).getTime() / 1000;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: at(2026, 3, 29, 12) * 1000 });
  vi.resetModules();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('days near today have names, others a date', async () => {
  const { formatDate } = await import('./date');
  expect(formatDate(at(2026, 3, 29, 0, 1))).toBe('Today');
  expect(formatDate(at(2026, 3, 28, 23, 59))).toBe('Yesterday');
  expect(formatDate(at(2026, 3, 27))).toBe('27 March');
  expect(formatDate(at(2026, 2, 3), 'MMMM dd, yyyy')).toBe('February 03, 2026');
  expect(formatDate(at(2025, 12, 31), 'MMMM dd, yyyy')).toBe('December 31st, 2025');
});

test.each([1e13, -1e13, Number.NaN])('%d is no time', async (seconds) => {
  const { formatDate, formatTime } = await import('./date');
  expect([formatDate(seconds), formatTime(seconds)]).toEqual(['', '']);
});

test('times follow the clock that the device used at the start', async () => {
  const language = vi.spyOn(navigator, 'language', 'get').mockReturnValue('en-US');
  const { formatTime } = await import('./date');
  language.mockReturnValue('de-DE');
  expect([formatTime(at(2026, 3, 29, 0, 5)), formatTime(at(2026, 3, 29, 15, 30))]).toEqual(['12:05 AM', '03:30 PM']);
  vi.resetModules();
  expect((await import('./date')).formatTime(at(2026, 3, 29, 15, 30))).toBe('15:30');
});
