/*
 * Gets a push token and registers it with the addresses of the accounts. Both calls to the service
 * go through `retry` with the same signal, and the second is made only when the first gave a
 * token.
 */
import type { AppState } from '@/core/appState/appState';
import { backoff, type Retry } from '@/core/backoff';
import { errorText, warn } from '@/core/log';
import type { Network } from '@/core/network';
import { solanaAddressFromPublicKey } from '@/core/solanaAddress';
import { isIos } from '@/platform/os';
import { marketing } from '@/platform/outside/marketing';
import { notifications } from '@/platform/outside/notifications';

interface PushService {
  /** May ask the user. Yields nothing without permission, or where pushes can't arrive. */
  registerForPushNotificationsAsync(): Promise<string | null | undefined>;
  registerPushToken(token: string, addresses: string[]): Promise<unknown>;
}

const NOT_IN_THIS_BUILD = 'Notification registration failed: "Push Notifications" capability hasn\'t been added';

/**
 * Has the service watch the device's accounts. A device without any is asked for nothing. A run that is aborted
 * registers nothing more.
 */
export async function registerPushes(
  { addresses }: Pick<AppState, 'addresses'>,
  { isTestnet }: Network,
  service: PushService,
  signal: AbortSignal,
  retry: Retry = backoff,
): Promise<void> {
  // Read before the user may be asked below, so marketing hears the permission as it stood until
  // then.
  const isGranted = (await notifications.getPermission()) === 'granted';
  if (isIos) marketing.updateNotificationPermissions(isGranted);
  // With permission the run goes on even without accounts, and registers the token with an empty
  // list.
  if (!isGranted && addresses.length === 0) return;

  const findToken = async () => {
    try {
      return await service.registerForPushNotificationsAsync();
    } catch (error) {
      // Trying again can't help a build without the capability, so this one error becomes a null
      // token and ends the run quietly. Others are thrown on to `retry`.
      if (!errorText(error).includes(NOT_IN_THIS_BUILD)) throw error;
      warn('[push-notifications] Push notifications are not enabled in this build');
      return null;
    }
  };
  const token = await retry('navigation', findToken, { signal });
  if (!token) return;

  // Two entries for an account, TON first: two accounts give four strings.
  const watched = addresses.flatMap(({ address, publicKey }) => [
    address.toString({ testOnly: isTestnet }),
    solanaAddressFromPublicKey(publicKey),
  ]);
  await retry('navigation', () => service.registerPushToken(token, watched), { signal });
}
