import { within } from '@/core/calls/within';
import { type SupportUser, supportChat } from '@/platform/outside/supportChat';
import { observable } from '@/ui/feedback/observable';

// The chat's session outlives a reboot of the tree, and so does all of this.

/** Whether the chat has the user who was last asked for. */
export const isLoggedIn = observable(false);

/** Null is a visitor. */
let wanted: SupportUser | null = null;
let isServed = true;
let running: Promise<void> | undefined;

/**
 * Makes the chat's user this one; null is a visitor. Sign-ins run one after another, and of those that wait only the
 * newest. A failure leaves nobody signed in until the next call.
 */
export function signIn(user: SupportUser | null): Promise<void> {
  // At once, or a message could go out under the former user.
  isLoggedIn.set(false);
  wanted = user;
  isServed = false;
  running ??= run();
  return running;
}

async function run(): Promise<void> {
  let isDone = false;
  while (!isServed) {
    isServed = true;
    isDone = await replaceUser(wanted);
  }
  running = undefined;
  isLoggedIn.set(isDone);
}

const PATIENCE_MS = 5000;

/** Whether somebody is signed in. If not, it waits a little for the sign-in that runs, or tries the last one again. */
export async function hasUser(): Promise<boolean> {
  if (!isLoggedIn.get()) await within(PATIENCE_MS, running ?? signIn(wanted));
  return isLoggedIn.get();
}

async function replaceUser(user: SupportUser | null): Promise<boolean> {
  try {
    await supportChat.logout();
    await (user ? supportChat.login(user) : supportChat.loginUnidentified());
    return true;
  } catch {
    return false;
  }
}
