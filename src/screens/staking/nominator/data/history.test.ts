/*
 * Fixes by worked figures how labels are spaced, how the curve is drawn and how operations are
 * ordered.
 */
import { expect, test } from 'vitest';
import type { NominatorInfo } from '../../data/nominatorInfo';
import { curveThrough, extractLabels } from './chart';
import { operationsOf } from './operations';

/**
 * Noon in local time, in May, as months count from zero. Day 40 rolls over to 9 June, which gives
 * the label "06.26" below.
 */
const inMay = (...days: number[]) => days.map((day) => ({ value: day, date: new Date(2026, 4, day, 12).getTime() }));

test.each([
  ['week', [], []],
  ['week', [4], ['04Mon']],
  ['week', [4, 5, 10], ['04Mon', '07Thu', '10Sun']],
  ['month', [1, 2, 3, 4, 5, 6, 7, 26], ['01.05', '06.05', '11.05', '16.05', '21.05', '26.05']],
  ['allTime', [1, 40], ['05.26', '06.26']],
] as const)('the labels of a %s with points on %j', (period, days, labels) => {
  // Labels mark equal steps of time and not the points: days 4, 5 and 10 give 4, 7 and 10.
  expect(extractLabels(inMay(...days), period)).toEqual(labels);
});

test('the line places points by their time, and is level with fewer than two', () => {
  // Day 2 lies a quarter of the way from 1 to 5, so x is 10 of 40. The values 1, 2 and 5 on a
  // height of 10 give y as 8, 6 and 0, and the control points sit halfway, at 5 and 25.
  expect(curveThrough(inMay(1, 2, 5), 40, 10)).toBe('M0 8C5 8 5 6 10 6C25 6 25 0 40 0');
  expect([curveThrough([], 40, 10), curveThrough(inMay(3), 40, 10)]).toEqual(['M0 10H40', 'M0 0H40']);
});

test('operations come newest first, a deposit before a withdrawal of its time, and twins stay two rows', () => {
  // The amounts differ throughout, so they can name the rows in the expected order.
  const on = (day: number, amount: bigint) => ({ amount, time: `2026-05-0${day}T10:00:00Z`, trigger: 'payload' });
  const nominator = { deposits: [on(1, 1n), on(2, 2n), on(2, 3n)], withdraws: [on(2, 4n), on(3, 5n)] };
  const rows = operationsOf({ nominator } as NominatorInfo);
  expect(rows.map(({ data }) => data.amount)).toEqual([5n, 2n, 3n, 4n, 1n]);
  // The deposits of 2n and 3n share their time, so an id made from time alone would merge them.
  expect(new Set(rows.map(({ type, id }) => type + id)).size).toBe(5);
});
