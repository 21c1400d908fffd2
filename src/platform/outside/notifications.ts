import { requireOptionalNativeModule } from 'expo';
import { isDevice } from 'expo-device';
import type * as NotificationsLibrary from 'expo-notifications';
import { library } from './library';

export type NotificationPermission = 'granted' | 'denied' | 'undetermined';
type Listener<Value> = (value: Value) => void;

export interface NotificationTap {
  /** What the sender has put into the notification. */
  data: unknown;
  /** iOS: the push as it came. */
  payload?: unknown;
  /** Names the button that was tapped, or the notification itself. */
  action: string;
}

export interface Notifications {
  /** False on simulators, which get no push notifications. */
  readonly isDevice: boolean;
  /** What a notification does that arrives while the app is open. */
  setWhileOpen(presentation: { alert: boolean; sound: boolean; badge: boolean }): void;
  /** Takes away those that the phone still shows. */
  dismissAll(): void;
  /** Android: creates or updates the channel that notifications arrive in. */
  setChannel(id: string, name: string): Promise<void>;
  getPermission(): Promise<NotificationPermission>;
  askPermission(): Promise<NotificationPermission>;
  /** Undefined where the service is off. */
  getPushToken(projectId: string): Promise<string | undefined>;
  /** iOS: the device's own token, whenever the system hands one out. Returns the end of the subscription. */
  onDeviceToken(listener: Listener<string>): () => void;
  /** Each tap on a notification once, also the one that started the app. Returns the end of the subscription. */
  onOpened(listener: Listener<NotificationTap>): () => void;
}

const { ask, tell, listen } = library(
  'notifications',
  () => requireOptionalNativeModule('ExpoPushTokenManager') !== null,
  (): typeof NotificationsLibrary => require('expo-notifications'),
);

/** Where the service is off, there is no permission, and nobody is asked for it. */
export const notifications: Notifications = {
  isDevice,
  setWhileOpen: ({ alert, sound, badge }) =>
    tell((expo) =>
      expo.setNotificationHandler({
        handleNotification: async () => ({
          shouldShowBanner: alert,
          shouldShowList: alert,
          shouldPlaySound: sound,
          shouldSetBadge: badge,
        }),
      }),
    ),
  dismissAll: () => tell((expo) => expo.dismissAllNotificationsAsync()),
  async setChannel(id, name) {
    await ask((expo) => expo.setNotificationChannelAsync(id, { name, importance: expo.AndroidImportance.DEFAULT }));
  },
  getPermission: async () => (await ask((expo) => expo.getPermissionsAsync()))?.status ?? 'denied',
  askPermission: async () => (await ask((expo) => expo.requestPermissionsAsync()))?.status ?? 'denied',
  getPushToken: async (projectId) => (await ask((expo) => expo.getExpoPushTokenAsync({ projectId })))?.data,
  onDeviceToken: (listener) => listen((expo) => expo.addPushTokenListener(({ data }) => listener(data))),
  onOpened: (listener) =>
    listen((expo) => {
      const take = (response: NotificationsLibrary.NotificationResponse) => {
        expo.clearLastNotificationResponse();
        listener(tapOf(response));
      };
      const launch = expo.getLastNotificationResponse();
      if (launch) take(launch);
      // The system may tell of that tap once more.
      return expo.addNotificationResponseReceivedListener((response) => {
        if (!launch || idOf(response) !== idOf(launch)) take(response);
      });
    }),
};

const idOf = ({ notification }: NotificationsLibrary.NotificationResponse) =>
  `${notification.request.identifier} ${notification.date}`;

function tapOf({ notification, actionIdentifier }: NotificationsLibrary.NotificationResponse): NotificationTap {
  const { content, trigger } = notification.request;
  return {
    data: content.data,
    payload: trigger && 'payload' in trigger ? trigger.payload : undefined,
    action: actionIdentifier,
  };
}
