import { format } from 'date-fns/format';
import { fromBnWithDecimals } from '@/core/money/amounts';
import { dateLocale } from '@/i18n/language';
import type { NominatorInfo, NominatorPeriod } from '../../data/nominatorInfo';

export interface ChartPoint {
  /** REZA. */
  value: number;
  /** Unix milliseconds. */
  date: number;
}

const periods: Record<NominatorPeriod, { labels: number; pattern: string; placeholders: number }> = {
  week: { labels: 7, pattern: 'ddEEE', placeholders: 7 },
  month: { labels: 6, pattern: 'dd.MM', placeholders: 15 },
  year: { labels: 12, pattern: 'MMM', placeholders: 30 },
  allTime: { labels: 4, pattern: 'MM.yy', placeholders: 30 },
};

export const formatPoints = (info: NominatorInfo | undefined): ChartPoint[] =>
  (info?.profits ?? []).map(({ amount, time }) => ({
    value: Number(fromBnWithDecimals(amount)),
    date: Date.parse(time),
  }));

/** A line without meaning, for the time of loading. */
export const placeholderPoints = (period: NominatorPeriod): ChartPoint[] =>
  Array.from({ length: periods[period].placeholders }, (_, date) => ({ value: Math.random(), date }));

/** Some languages abbreviate "June" and "Monday" to more than a narrow phone has room for. */
const cut = (label: string) => label.replace(/\.$/, '').replace(/(\D{3})\D{2,}$/, '$1');

/** At equal steps from the first point to the last. The points are oldest first. */
export function extractLabels(points: readonly ChartPoint[], period: NominatorPeriod): string[] {
  const { labels, pattern } = periods[period];
  const length = Math.min(labels, points.length);
  return Array.from({ length }, (_, index) => {
    const [first, last] = [points[0]!.date, points.at(-1)!.date];
    const date = first + ((last - first) * index) / Math.max(length - 1, 1);
    return cut(format(date, pattern, { locale: dateLocale() }));
  });
}

/**
 * A smooth line through the points as an SVG path, from the left edge to the right, with 0 at the lower edge. Without a
 * span of time it is level.
 */
export function curveThrough(points: readonly ChartPoint[], width: number, height: number): string {
  const values = points.map(({ value }) => value);
  const [low, high] = [Math.min(0, ...values), Math.max(0, ...values)];
  const yOf = (value: number) => height - (height * (value - low)) / (high - low || 1);
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last || first.date === last.date) return `M0 ${yOf(last?.value ?? 0)}H${width}`;

  const places = points.map(({ value, date }) => ({
    x: (width * (date - first.date)) / (last.date - first.date),
    y: yOf(value),
  }));
  const steps = places.map(({ x, y }, index) => {
    const before = places[index - 1];
    if (!before) return `M${x} ${y}`;
    const middle = (before.x + x) / 2;
    return `C${middle} ${before.y} ${middle} ${y} ${x} ${y}`;
  });
  return steps.join('');
}
