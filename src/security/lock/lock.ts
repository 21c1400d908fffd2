import { getLockAppWithAuthState } from '@/core/preferences/appLock';
import { storage } from '@/core/stores/storage';
import { storeIfRoom } from '@/core/stores/storeIfRoom';
import { startCounting } from '@/sync/blocks/chainClock';

const lastAuthKey = 'lastAuthenticationAt';
export const TIMEOUT_MS = 10 * 60 * 1000;
/** A phone corrects its own clock by less. */
const CORRECTION_MS = 2000;

/** When the user last opened a wallet's keys, in milliseconds. */
export const getLastAuthTimestamp = (): number | undefined => storage.getNumber(lastAuthKey);

/** Counts from the same moment, if it lies in this run of the app. */
let sinceLastAuth: (() => number) | undefined;

/** How far the phone's clock is ahead of one that nobody can set. Sleep makes it larger; only setting the clock back makes it smaller. */
const clockLead = () => Date.now() - performance.now();
/** The largest that was seen since the last authentication. */
let largestLead = -Infinity;

/** `since` counts from the moment at which the user showed who they are. Opening the keys takes a while. */
export function updateLastAuthTimestamp(since = startCounting()): void {
  sinceLastAuth = since;
  largestLead = clockLead();
  storeIfRoom(storage, lastAuthKey, Math.round(Date.now() - since()));
}

export function isAuthTimedOut(): boolean {
  largestLead = Math.max(largestLead, clockLead());
  if (largestLead - clockLead() > CORRECTION_MS) return true;
  if (sinceLastAuth && sinceLastAuth() > TIMEOUT_MS) return true;
  const passed = Date.now() - (getLastAuthTimestamp() ?? 0);
  // A time in the future means that the clock was set back: nobody knows how long ago it was.
  return !(passed >= 0 && passed <= TIMEOUT_MS);
}

export const shouldLockApp = (): boolean => getLockAppWithAuthState() && isAuthTimedOut();
