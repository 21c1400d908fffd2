/*
 * Checks that the chart's labels stay short in four languages, for periods that print weekdays,
 * month names and plain numbers.
 */
import { createStore } from 'jotai';
import { afterAll, expect, test } from 'vitest';
import { languageState } from '@/i18n/language';
import { extractLabels } from './chart';

// Each write goes through a fresh store and still reaches the labels, so the language outlives its
// store and is put back at the end.
afterAll(() => createStore().set(languageState, 'en'));

/**
 * Two points give two labels, which fall exactly on the first and the last date.
 */
const between = (first: Date, last: Date) => [first, last].map((date) => ({ value: 0, date: date.getTime() }));

test.each([
  ['en', ['02Mon', '08Sun'], ['Jun', 'Nov']],
  ['fr', ['02lun', '08dim'], ['juin', 'nov']],
  ['pt', ['02seg', '08dom'], ['jun', 'nov']],
  ['uk', ['02пон', '08нед'], ['черв', 'лис']],
])('labels are short in every language: %s', async (language, week, year) => {
  await createStore().set(languageState, language);
  // Months count from zero, so this is 2 February 2026, a Monday, to Sunday the 8th.
  expect(extractLabels(between(new Date(2026, 1, 2), new Date(2026, 1, 8)), 'week')).toEqual(week);
  // Names of four letters such as "juin" stay whole. Longer ones are cut to three.
  expect(extractLabels(between(new Date(2026, 5, 2), new Date(2026, 10, 2)), 'year')).toEqual(year);
  expect(extractLabels(between(new Date(2026, 5, 2), new Date(2026, 10, 2)), 'allTime')).toEqual(['06.26', '11.26']);
});
