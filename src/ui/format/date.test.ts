/*
 * Checks how Unix times become day names, dates and clock times. The clock stands at noon on 29
 * March 2026, local time, and the module cache is emptied around each test. The tests import
 * `./date` themselves, because it picks its clock pattern while it loads, and a static import
 * would carry that choice from one test into the next.
 */
import { createStore } from 'jotai';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

/**
 * Months count from 1 here, where `Date` counts from 0. Parts left out aren't passed on, so
 * `at(2026, 3, 27)` is local midnight.
 */
const at = (...parts: [year: number, month: number, day: number, hour?: number, minute?: number]) =>
  new Date(parts[0], parts[1] - 1, ...parts.slice(2)).getTime() / 1000;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: at(2026, 3, 29, 12) * 1000 });
  vi.resetModules();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  // Other test files go on in this process, with a clock of their own.
  vi.resetModules();
});

test('days near today have names, others a date', async () => {
  const { formatDate } = await import('./date');
  expect(formatDate(at(2026, 3, 29, 0, 1))).toBe('Today');
  expect(formatDate(at(2026, 3, 28, 23, 59))).toBe('Yesterday');
  expect(formatDate(at(2026, 3, 27))).toBe('27 March');
  expect(formatDate(at(2026, 3, 28), 'preview')).toBe('Yesterday');
});

// The phone's own clock says 29 March. Without the chain's time, that day would read "Today" and
// 31 March would lie ahead.
test('on a phone that is days off, today is the day that blocks tell', async () => {
  const { formatDate } = await import('./date');
  const { setChainTime } = await import('@/sync/blocks/chainClock');
  const today = at(2026, 4, 1, 12);
  setChainTime(today);
  const shown = [today, at(2026, 3, 31), at(2026, 3, 29, 12)].map((time) => formatDate(time));
  expect(shown).toEqual(['Today', 'Yesterday', '29 March']);
});

// English alone has a preview form apart from its long form, hence "February 04" beside "May 4th".
// Chinese expects the English dates.
test.each([
  ['en', '4 February', 'February 04, 2026', 'May 4th, 2025'],
  ['ru', '4 февраля', '4 февраля 2026 г.', '4 мая 2025 г.'],
  ['es', '4 de febrero', '4 de febrero de 2026', '4 de mayo de 2025'],
  ['de', '4. Februar', '4. Februar 2026', '4. Mai 2025'],
  ['fr', '4 février', '4 février 2026', '4 mai 2025'],
  ['it', '4 febbraio', '4 febbraio 2026', '4 maggio 2025'],
  ['pt', '4 de fevereiro', '4 de fevereiro de 2026', '4 de maio de 2025'],
  ['uk', '4 лютого', '4 лютого 2026', '4 травня 2025'],
  ['zh', '4 February', 'February 04, 2026', 'May 4th, 2025'],
])('dates are in the language of the texts: %s', async (language, day, ofThisYear, ofAnother) => {
  const { languageState } = await import('@/i18n/language');
  await createStore().set(languageState, language);
  const { formatDate } = await import('./date');
  const [recent, old] = [at(2026, 2, 4), at(2025, 5, 4)];
  expect([formatDate(recent), formatDate(recent, 'preview')]).toEqual([day, ofThisYear]);
  expect([formatDate(old), formatDate(old, 'preview')]).toEqual([ofAnother, ofAnother]);
});

// 1e13 seconds are 1e16 milliseconds, beyond the 8.64e15 that a `Date` can hold. `format` would
// throw on such a date.
test.each([1e13, -1e13, Number.NaN])('%d is no time', async (seconds) => {
  const { formatDate, formatTime } = await import('./date');
  expect([formatDate(seconds), formatTime(seconds)]).toEqual(['', '']);
});

test('times follow the clock that the device used at the start', async () => {
  const language = vi.spyOn(navigator, 'language', 'get').mockReturnValue('en-US');
  const { formatTime } = await import('./date');
  language.mockReturnValue('de-DE');
  expect([formatTime(at(2026, 3, 29, 0, 5)), formatTime(at(2026, 3, 29, 15, 30))]).toEqual(['12:05 AM', '03:30 PM']);
  // The pattern is a constant of the module, so only a fresh load reads the new language.
  vi.resetModules();
  expect((await import('./date')).formatTime(at(2026, 3, 29, 15, 30))).toBe('15:30');
});
