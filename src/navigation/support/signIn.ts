import { type SupportUser, supportChat } from '@/platform/outside/supportChat';
import { observable } from '@/ui/feedback/observable';

// The chat's session outlives a reboot of the tree, and so does all of this.

/** Whether the chat has the user who was last asked for. */
export const isLoggedIn = observable(false);

let waiting: { user: SupportUser | null } | null = null;
let isBusy = false;

/**
 * Makes the chat's user this one; null is a visitor. Sign-ins run one after another, and of those that wait only the
 * newest. A failure leaves nobody signed in until the next call.
 */
export async function signIn(user: SupportUser | null): Promise<void> {
  // At once, or a message could go out under the former user.
  isLoggedIn.set(false);
  waiting = { user };
  if (isBusy) return;
  isBusy = true;
  let isDone = false;
  while (waiting) {
    const next = waiting.user;
    waiting = null;
    isDone = await replaceUser(next);
  }
  isBusy = false;
  isLoggedIn.set(isDone);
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
