/** A block is always some seconds old: by a smaller distance countdowns would only jump. */
const TOLERANCE_MS = 30_000;

/** How far the chain's clock is ahead of the phone's. */
let lead = 0;
const listeners = new Set<() => void>();

/**
 * What `Date.now()` would be on a phone whose clock is right: time limits go by it. Until the stream has brought a block it is
 * the phone's own.
 */
export const chainNow = (): number => Date.now() + lead;

/** Takes the time of a block that has just been made, in Unix seconds. */
export function setChainTime(lastUtime: number): void {
  const seen = lastUtime * 1000 - Date.now();
  if (Math.abs(seen - lead) < TOLERANCE_MS) return;
  lead = Math.abs(seen) < TOLERANCE_MS ? 0 : seen;
  for (const listener of listeners) listener();
}

/** Hears when the clock has been set. Gives the end of listening. */
export function onChainTimeSet(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
