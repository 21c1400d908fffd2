import { getLockAppWithAuthState } from '@/core/preferences/appLock';
import { storage } from '@/core/stores/storage';
import { storeIfRoom } from '@/core/stores/storeIfRoom';

const lastAuthKey = 'lastAuthenticationAt';
const TIMEOUT_MS = 10 * 60 * 1000;
/** A phone corrects its own clock by less. */
const CORRECTION_MS = 2000;

/** When the user last opened a wallet's keys, in milliseconds. */
export const getLastAuthTimestamp = (): number | undefined => storage.getNumber(lastAuthKey);

/** The same moment on a clock that nobody can set. It begins with the process, and may stand still while a phone sleeps. */
let lastAuthTick: number | undefined;

/** How far the phone's clock is ahead of that one. Sleep makes it larger; only setting the clock back makes it smaller. */
const clockLead = () => Date.now() - performance.now();
/** The largest that was seen since the last authentication. */
let largestLead = -Infinity;

export function updateLastAuthTimestamp(): void {
  lastAuthTick = performance.now();
  largestLead = clockLead();
  storeIfRoom(storage, lastAuthKey, Date.now());
}

export function isAuthTimedOut(): boolean {
  if (lastAuthTick !== undefined && performance.now() - lastAuthTick > TIMEOUT_MS) return true;
  largestLead = Math.max(largestLead, clockLead());
  if (largestLead - clockLead() > CORRECTION_MS) return true;
  const passed = Date.now() - (getLastAuthTimestamp() ?? 0);
  // A time in the future means that the clock was set back: nobody knows how long ago it was.
  return !(passed >= 0 && passed <= TIMEOUT_MS);
}

export const shouldLockApp = (): boolean => getLockAppWithAuthState() && isAuthTimedOut();
