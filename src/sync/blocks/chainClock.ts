import { sharedStoragePersistence as storage } from '@/core/stores/storage';
import { storeIfRoom } from '@/core/stores/storeIfRoom';

/** A block is always some seconds old: by a smaller distance countdowns would only jump. */
const TOLERANCE_MS = 30_000;
/** Blocks have to agree so long on another distance: a wild one, or old ones that come in a heap, turn no clock. */
const AGREEMENT_MS = 5000;
const KEY = 'chainClockLead';

/** How far the chain's clock is ahead of the phone's. One that is wrong mostly still is at the next start. */
let lead = storage.getNumber(KEY) ?? 0;
/** How far the phone's clock was ahead of one that nobody can set, at the last block of this run. */
let phoneLead = -Infinity;
/** Another distance that blocks tell, and since when on a clock that nobody can set. */
let other: { lead: number; since: number } | undefined;
const listeners = new Set<() => void>();

/**
 * What `Date.now()` would be on a phone whose clock is right: time limits go by it. Until the stream has ever brought a block it
 * is the phone's own.
 */
export const chainNow = (): number => Date.now() + lead;

/** In Unix seconds. Whoever checks a signed time goes by the true one. */
export const getTimeSec = (): number => Math.floor(chainNow() / 1000);

/**
 * Gives what tells how many milliseconds have passed since this call. Of two clocks it goes by the one that has gone further:
 * the phone's can be set, and the one that nobody can set may stand still while a phone sleeps. `chainNow` would leap when a
 * block makes up for a wrong clock.
 */
export function startCounting(): () => number {
  const [time, tick] = [Date.now(), performance.now()];
  return () => Math.max(Date.now() - time, performance.now() - tick);
}

/** Takes the time of a block that has just been made, in Unix seconds. */
export function setChainTime(lastUtime: number): void {
  const seen = lastUtime * 1000 - Date.now();
  const isNear = (distance: number) => Math.abs(seen - distance) < TOLERANCE_MS;
  const before = phoneLead;
  phoneLead = Date.now() - performance.now();
  // A run's first block is believed, and so is the first one after the phone's clock was set.
  const isDoubtful = Math.abs(phoneLead - before) < TOLERANCE_MS && !isNear(lead);
  if (!isDoubtful) other = undefined;
  else {
    if (!other || !isNear(other.lead)) other = { lead: seen, since: performance.now() };
    if (performance.now() - other.since < AGREEMENT_MS) return;
  }
  if (isNear(lead)) return;
  lead = isNear(0) ? 0 : seen;
  storeIfRoom(storage, KEY, lead);
  for (const listener of listeners) listener();
}

/** Hears when the clock has been set. Gives the end of listening. */
export function onChainTimeSet(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
