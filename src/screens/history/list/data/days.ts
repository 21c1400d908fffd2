import { endOfDay } from 'date-fns/endOfDay';
import { startOfDay } from 'date-fns/startOfDay';
import { useEffect, useState } from 'react';
import { after } from '@/core/calls/after';

/** A local calendar day, by the Unix time at which it begins. */
export type Day = number;

const dayOf = (seconds: number): Day => startOfDay(seconds * 1000).getTime() / 1000;
const endOf = (day: Day) => endOfDay(day * 1000).getTime() / 1000;

/** Each day, followed by its entries. Days come in the order of their first entries; one without a time is left out. */
export function underDays<Entry extends { time: number }>(entries: readonly Entry[]): (Day | Entry)[] {
  const sections = new Map<Day, Entry[]>();
  let [day, end] = [0, 0];
  for (const entry of entries) {
    if (!entry.time) continue;
    // Neighbours mostly share their day, and the calendar is slow on phones.
    if (!(entry.time >= day && entry.time <= end)) {
      day = dayOf(entry.time);
      end = endOf(day);
    }
    if (!sections.has(day)) sections.set(day, []);
    sections.get(day)!.push(entry);
  }
  return [...sections].flatMap(([start, ofDay]) => [start, ...ofDay]);
}

/** Changes at midnight, when "Today" becomes "Yesterday". */
export function useToday(): Day {
  const [today, setToday] = useState(() => dayOf(Date.now() / 1000));
  useEffect(() => {
    const tomorrow = Math.ceil(endOf(today));
    return after(tomorrow * 1000 - Date.now(), () => setToday(dayOf(Math.max(tomorrow, Date.now() / 1000))));
  }, [today]);
  return today;
}
