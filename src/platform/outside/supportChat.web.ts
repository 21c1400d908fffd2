/*
 * Plays the support chat in a browser: it records each call, and shows a panel of text where a
 * phone would open the chat. The variables of the module are shared by `supportChat`, which the
 * app calls, and `supportDesk`, through which tests set the unread count and decide how logins
 * end. A login may be held back until the desk names another outcome.
 */
import { showSystemSheet } from '../browserDevice/systemSheet';
import { recorder } from './calls';
import type { SupportChat } from './supportChat';

type LoginOutcome = 'works' | 'waits' | 'fails';

const record = recorder('supportChat');
const listeners = new Set<(count: number) => void>();
let unread = 0;
let signedIn: string | null = null;
let outcome: LoginOutcome = 'works';
/**
 * Shared by all logins that wait. A promise resolves only once, so each new outcome brings a fresh
 * one.
 */
let nextOutcome = Promise.withResolvers<void>();
let closePanel = () => {};

const spaces = { home: 'Help centre', helpCenter: 'Articles', messages: 'Messages' };

/** No chat: a panel says what a phone would show. */
export const supportChat: SupportChat = {
  login: (user) => {
    record('login', user);
    // `||` also passes over empty texts: a user with the name '' and the userId 'u7' is shown as
    // 'u7'.
    return signIn(user.name || user.email || user.userId || 'a user');
  },
  loginUnidentified: () => {
    record('loginUnidentified');
    return signIn('a visitor');
  },
  logout: async () => {
    record('logout');
    signedIn = null;
  },
  open: async (space) => {
    record('open', space);
    showPanel(spaces[space]);
  },
  openComposer: async (message) => {
    record('openComposer', message);
    showPanel(message ? `New message: ${message}` : 'New message');
  },
  openArticle: async (id) => {
    record('openArticle', id);
    showPanel(`Article: ${id}`);
  },
  logEvent: async (name, metadata) => record('logEvent', name, metadata),
  onUnread: (listener) => {
    listeners.add(listener);
    // The listener hears the current count at once, before it has the function that ends the
    // subscription.
    listener(unread);
    return () => listeners.delete(listener);
  },
};

async function signIn(name: string): Promise<void> {
  // A loop, because the desk may wake the logins with 'waits' once more; they then wait for the
  // next promise.
  while (outcome === 'waits') await nextOutcome.promise;
  if (outcome === 'fails') throw new Error('The support chat refused the login');
  signedIn = name;
}

function showPanel(opened: string): void {
  if (typeof document === 'undefined') return;
  closePanel();
  // Looks `closePanel` up when pressed, since the sheet's own closer doesn't exist yet while its
  // buttons are made. That closer stays in place after use and is called again before the next
  // panel, so it has to bear a second call.
  const close = () => closePanel();
  closePanel = showSystemSheet({
    title: 'Support',
    notes: [opened, signedIn ? `Signed in as ${signedIn}` : 'Nobody is signed in'],
    buttons: [{ text: 'Close', isMain: true, onPress: close }],
    onDismiss: close,
  });
}

/** The service's side of the chat, for tests. */
export const supportDesk = {
  signedIn: () => signedIn,

  setUnread(count: number): void {
    unread = count;
    for (const listener of listeners) listener(count);
  },

  /** What becomes of logins from now on, and of those that wait. */
  setLoginOutcome(next: LoginOutcome): void {
    // Set before the waiting logins wake. They go on only after this method has returned, and so
    // find both the new outcome and the new promise.
    outcome = next;
    nextOutcome.resolve();
    nextOutcome = Promise.withResolvers();
  },
};
