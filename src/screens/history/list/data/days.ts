import { endOfDay } from 'date-fns/endOfDay';
import { startOfDay } from 'date-fns/startOfDay';
import { useSyncExternalStore } from 'react';
import { after } from '@/core/calls/after';
import { chainNow, onChainTimeSet } from '@/sync/blocks/chainClock';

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

const dayNow = () => dayOf(chainNow() / 1000);

function onNextDay(tell: () => void) {
  const wait = () => after(endOf(dayNow()) * 1000 + 1 - chainNow(), look);
  const look = () => {
    stopWaiting();
    stopWaiting = wait();
    tell();
  };
  let stopWaiting = wait();
  const stopListening = onChainTimeSet(look);
  return () => {
    stopListening();
    stopWaiting();
  };
}

/** Changes at midnight, when "Today" becomes "Yesterday", and once a phone's wrong clock is noticed. */
export const useToday = (): Day => useSyncExternalStore(onNextDay, dayNow);
