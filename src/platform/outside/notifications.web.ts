import { recorder } from './calls';
import type { NotificationPermission, Notifications, NotificationTap } from './notifications';

const record = recorder('notifications');
const opened = new Set<(tap: NotificationTap) => void>();

/** A browser gets no push notifications: it has no permission and no token, unless a test gives them. */
export const standInNotifications = {
  permission: 'undetermined' as NotificationPermission,
  answer: 'denied' as NotificationPermission,
  token: undefined as string | undefined,
};

export const notifications: Notifications = {
  isDevice: true,
  setWhileOpen: (presentation) => record('setWhileOpen', presentation),
  dismissAll: () => record('dismissAll'),
  setChannel: async (id, name) => record('setChannel', id, name),
  getPermission: async () => standInNotifications.permission,
  askPermission: async () => {
    record('askPermission');
    standInNotifications.permission = standInNotifications.answer;
    return standInNotifications.permission;
  },
  getPushToken: async (projectId) => {
    record('getPushToken', projectId);
    return standInNotifications.token;
  },
  onDeviceToken: () => () => {},
  onOpened: (listener) => {
    opened.add(listener);
    return () => opened.delete(listener);
  },
};

/** What a tap on a notification would do. */
export function openNotification(data: unknown): void {
  for (const listener of opened) listener({ data, action: 'default' });
}
