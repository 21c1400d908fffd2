import { z } from 'zod';
import { isAndroid, isIos } from '@/platform/os';
import { marketing } from '@/platform/outside/marketing';
import { notifications } from '@/platform/outside/notifications';
import { toBase64 } from '@/ton/bytes';
import type { KeyPair } from '@/ton/keys/sign';
import type { AppState } from '../appState/appState';
import { getAppInstanceKeyPair } from '../appState/instanceKey';
import { solanaAddressFromPublicKey } from '../appState/solanaAddress';
import { backoff, type Retry } from '../calls/backoff';
import { errorText, warn } from '../log';
import type { Network } from '../network';
import { settings } from '../settings';
import { postToService } from './serviceApi';

/** How the systems say that a build can never get a token. */
const MISSING_CAPABILITY = [
  `Notification registration failed: "Push Notifications" capability hasn't been added`,
  'aps-environment',
  'Unable to get Firebase Messaging instance',
];

/** While the app is open, a notification shows itself without a sound. Call it once in a process. */
export const presentNotifications = (): void => notifications.setWhileOpen({ alert: true, sound: false, badge: false });

/** The device's push token. Asks the user if need be; undefined when they refuse, and on simulators. */
export async function registerForPushNotificationsAsync(): Promise<string | undefined> {
  if (!notifications.isDevice) return undefined;
  if (isAndroid) await notifications.setChannel('default', 'Default');
  let permission = await notifications.getPermission();
  if (permission !== 'granted') permission = await notifications.askPermission();
  reportPermission(permission === 'granted');
  return permission === 'granted' ? notifications.getPushToken(settings.PUSH_PROJECT_ID) : undefined;
}

/** Tells the service which addresses the device wants to hear of. It keeps a list for each installation's key. */
export async function registerPushToken(
  token: string,
  addresses: readonly string[],
  signal?: AbortSignal,
  keys?: KeyPair,
) {
  const { publicKey } = keys ?? (await getAppInstanceKeyPair());
  const body = { token, appPublicKey: toBase64(publicKey), addresses };
  await postToService('/push/register', body, z.unknown(), { timeout: 10_000, signal });
}

/** iOS: passes the device's own token to the marketing service whenever it changes. Returns the end of that. */
export const setupAPNsTokenHandler = (): (() => void) =>
  isIos ? notifications.onDeviceToken((token) => marketing.updateAPNSToken(token)) : () => {};

/**
 * Has the service notify this device about its accounts. Tries until it succeeds or the signal aborts. Without accounts
 * it asks the user for nothing.
 */
export async function registerForPush(
  { addresses }: AppState,
  { isTestnet }: Network,
  signal: AbortSignal,
  retry: Retry = backoff,
): Promise<void> {
  const token = await retry(
    'navigation',
    async () => {
      const isGranted = (await notifications.getPermission()) === 'granted';
      reportPermission(isGranted);
      return isGranted || addresses.length > 0 ? getToken() : undefined;
    },
    { signal },
  );
  if (!token) return;

  const watched = addresses.flatMap(({ address, publicKey }) => [
    address.toString({ testOnly: isTestnet }),
    solanaAddressFromPublicKey(publicKey),
  ]);
  await retry('navigation', () => registerPushToken(token, watched, signal), { signal });
}

/**
 * Has the service forget the accounts of this installation. Call it before the installation's key is deleted: under another
 * nobody can take them back. Who was never asked for notifications isn't asked now.
 */
export async function unregisterFromPush(): Promise<void> {
  const keys = await getAppInstanceKeyPair();
  if ((await notifications.getPermission()) !== 'granted') return;
  const token = await backoff('navigation', getToken);
  if (token) await backoff('navigation', () => registerPushToken(token, [], undefined, keys));
}

async function getToken(): Promise<string | undefined> {
  try {
    return await registerForPushNotificationsAsync();
  } catch (error) {
    if (!MISSING_CAPABILITY.some((text) => errorText(error).includes(text))) throw error;
    warn('[push-notifications] Push notifications are not enabled in this build');
    return undefined;
  }
}

function reportPermission(isGranted: boolean): void {
  if (isIos) marketing.updateNotificationPermissions(isGranted);
}
