import { recorder } from './calls';

export type NotificationPermission = 'granted' | 'denied' | 'undetermined';
type Listener<Value> = (value: Value) => void;

export interface Notifications {
  /** False on simulators, which get no push notifications. */
  readonly isDevice: boolean;
  /** What a notification does that arrives while the app is open. */
  setWhileOpen(presentation: { alert: boolean; sound: boolean; badge: boolean }): void;
  /** Android: creates or updates the channel that notifications arrive in. */
  setChannel(id: string, name: string): Promise<void>;
  getPermission(): Promise<NotificationPermission>;
  askPermission(): Promise<NotificationPermission>;
  getPushToken(projectId: string): Promise<string>;
  /** iOS: the device's own token, now and whenever it changes. Returns the end of the subscription. */
  onDeviceToken(listener: Listener<string>): () => void;
  /** A tap on a notification, with the data that came with it. Returns the end of the subscription. */
  onOpened(listener: Listener<unknown>): () => void;
}

const record = recorder('notifications');
const opened = new Set<Listener<unknown>>();

/** How the stand-in behaves; tests change it. */
export const standInNotifications = {
  permission: 'undetermined' as NotificationPermission,
  answer: 'granted' as NotificationPermission,
};

export const notifications: Notifications = {
  isDevice: true,
  setWhileOpen: (presentation) => record('setWhileOpen', presentation),
  setChannel: async (id, name) => record('setChannel', id, name),
  getPermission: async () => standInNotifications.permission,
  askPermission: async () => {
    record('askPermission');
    standInNotifications.permission = standInNotifications.answer;
    return standInNotifications.permission;
  },
  getPushToken: async (projectId) => {
    record('getPushToken', projectId);
    return 'local-push-token';
  },
  onDeviceToken: () => () => {},
  onOpened: (listener) => {
    opened.add(listener);
    return () => opened.delete(listener);
  },
};

/** What a tap on a notification would do. */
export function openNotification(data: unknown): void {
  for (const listener of opened) listener(data);
}
