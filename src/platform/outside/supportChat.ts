import { recorder } from './calls';

export interface SupportUser {
  userId?: string;
  email?: string;
  phone?: string;
  name?: string;
  languageOverride?: string;
  customAttributes?: Record<string, string>;
}

export interface SupportChat {
  login(user: SupportUser): Promise<void>;
  logout(): Promise<void>;
  open(space: 'home' | 'messages' | 'helpCenter'): void;
  openComposer(message: string): void;
  logEvent(name: string, metadata?: Record<string, unknown>): void;
  /** The number of unread conversations, now and whenever it changes. Returns the end of the subscription. */
  onUnread(listener: (count: number) => void): () => void;
}

const record = recorder('supportChat');
const listeners = new Set<(count: number) => void>();
let unread = 0;

export const supportChat: SupportChat = {
  login: async (user) => record('login', user),
  logout: async () => record('logout'),
  open: (space) => record('open', space),
  openComposer: (message) => record('openComposer', message),
  logEvent: (name, metadata) => record('logEvent', name, metadata),
  onUnread: (listener) => {
    listeners.add(listener);
    listener(unread);
    return () => listeners.delete(listener);
  },
};

export function setUnreadConversations(count: number): void {
  unread = count;
  for (const listener of listeners) listener(count);
}
