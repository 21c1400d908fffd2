import { recorder } from './calls';
import type { SupportChat } from './supportChat';

const record = recorder('supportChat');
const listeners = new Set<(count: number) => void>();
let unread = 0;

export const supportChat: SupportChat = {
  login: async (user) => record('login', user),
  loginUnidentified: async () => record('loginUnidentified'),
  logout: async () => record('logout'),
  open: async (space) => record('open', space),
  openComposer: async (message) => record('openComposer', message),
  openArticle: async (id) => record('openArticle', id),
  logEvent: async (name, metadata) => record('logEvent', name, metadata),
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
