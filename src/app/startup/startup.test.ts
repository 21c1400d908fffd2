import { afterEach, expect, test, vi } from 'vitest';
import type { WalletAccount } from '@/core/appState/appState';
import { createBackoff } from '@/core/backoff';
import { solanaAddressFromPublicKey } from '@/core/solanaAddress';
import { standInNotifications } from '@/platform/outside/notifications';
import { Address } from '@/ton/address';
import { linkSource } from './linkSource';
import { registerPushes } from './registerPushes';

// The permission is shared by the tests, and one of them grants it.
afterEach(() => {
  standInNotifications.permission = 'undetermined';
});

/**
 * Holds just the two fields that `registerPushes` reads, hence the cast. Different fill bytes make
 * the accounts' addresses differ.
 */
const account = (fill: number) =>
  ({
    address: new Address(0, new Uint8Array(32).fill(fill)),
    publicKey: new Uint8Array(32).fill(fill),
  }) as WalletAccount;
const accounts = [account(1), account(2)];
/**
 * Gives the order in which the strings are registered: TON and Solana of the first account, then
 * of the second.
 */
const names = (testOnly: boolean) =>
  accounts.flatMap(({ address, publicKey }) => [address.toString({ testOnly }), solanaAddressFromPublicKey(publicKey)]);

const service = () => ({
  registerForPushNotificationsAsync: vi.fn(async (): Promise<string | null> => 'token'),
  registerPushToken: vi.fn(async (_token: string, _addresses: string[]) => {}),
});
const onTestnet = { isTestnet: true };
/**
 * A signal that nobody aborts.
 */
const live = () => new AbortController().signal;

test('each account is registered under its TON and its Solana address', async () => {
  const push = service();
  await registerPushes({ addresses: accounts }, onTestnet, push, live());
  expect(push.registerPushToken).toHaveBeenCalledExactlyOnceWith('token', names(true));
});

test('a device without accounts is not asked for permission', async () => {
  const push = service();
  await registerPushes({ addresses: [] }, onTestnet, push, live());
  expect(push.registerForPushNotificationsAsync).not.toHaveBeenCalled();
  // Now the early return no longer applies, and the token is registered with no addresses, which
  // the last line checks.
  standInNotifications.permission = 'granted';
  await registerPushes({ addresses: [] }, onTestnet, push, live());
  expect(push.registerPushToken).toHaveBeenCalledExactlyOnceWith('token', []);
});

// The first registration fails once, and the abort comes in the wait before its next attempt, so
// that run rejects. The second run has a signal of its own and gets through.
test('an account that is added while a registration waits ends that one', async () => {
  const push = service();
  push.registerPushToken.mockRejectedValueOnce(new Error('offline'));
  const first = new AbortController();
  const wait = async () => first.abort();
  const retry = createBackoff({ clock: { random: () => 1, wait } });
  await expect(
    registerPushes({ addresses: accounts.slice(0, 1) }, onTestnet, push, first.signal, retry),
  ).rejects.toThrow();
  await registerPushes({ addresses: accounts }, onTestnet, push, live());
  // The first call carried one account, thus the first two of the four strings; the second carried
  // all four.
  expect(push.registerPushToken.mock.calls.map(([, addresses]) => addresses)).toEqual([
    names(true).slice(0, 2),
    names(true),
  ]);
});

test('a build without pushes registers nothing and does not try again', async () => {
  const push = service();
  // Longer than the text that `registerPushes` looks for, which only has to be contained in it.
  const message = 'Notification registration failed: "Push Notifications" capability hasn\'t been added to your app';
  push.registerForPushNotificationsAsync.mockRejectedValue(new Error(message));
  await registerPushes({ addresses: accounts }, onTestnet, push, live());
  // The mock rejects on every call, so a single call shows that the error didn't reach `retry`.
  expect(push.registerForPushNotificationsAsync).toHaveBeenCalledOnce();
  expect(push.registerPushToken).not.toHaveBeenCalled();
});

// In web links the first part of the path is kept, in the app's own schemes only the host:
// `session-key` is dropped while `connect` stays.
test.each([
  [undefined, 'none'],
  ['no link', 'unknown'],
  [
    'https://quillon.invalid/transfer/EQabc?amount=5&campaignId=a%20b#x',
    'https://quillon.invalid/transfer?campaignId=a+b',
  ],
  ['tc://?v=2&id=session&r=secret', 'tc://'],
  ['quillon://connect/session-key?endpoint=x', 'quillon://connect'],
])('analytics hear of the link %s only as %s', (link, source) => {
  expect(linkSource(link)).toBe(source);
});
