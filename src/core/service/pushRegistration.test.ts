import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { outsideCalls } from '@/platform/outside/calls';
import { notifications, standInNotifications } from '@/platform/outside/notifications.web';
import { Address } from '@/ton/address';
import type { AppState } from '../appState/appState';
import { solanaAddressFromPublicKey } from '../appState/solanaAddress';
import { createBackoff } from '../calls/backoff';
import { storage } from '../stores/storage';
import { registerForPush, unregisterFromPush } from './pushRegistration';

const posted: { appPublicKey: string; addresses: string[] }[] = [];
let status = 200;
/**
 * A copy taken while the module loads, before `beforeEach` first writes to the object.
 */
const untouched = { ...standInNotifications };
beforeEach(() => {
  Object.assign(standInNotifications, { answer: 'granted', token: 'push-token' });
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    posted.push(JSON.parse(body));
    // Each request needs a new response, since a body can be read only once. `status` is read at
    // that moment, so a test can change it between two requests.
    return new Response('{}', { status });
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  storage.clearAll();
  // Emptied in place: `outsideCalls` is imported, and the modules that write to it hold the same
  // array.
  posted.length = outsideCalls.length = 0;
  Object.assign(standInNotifications, untouched);
  status = 200;
});

const keys = [1, 2].map((fill) => new Uint8Array(32).fill(fill));
/**
 * The public key doubles as the bytes of the address, so both expected addresses can be worked out
 * from the key alone.
 */
const [first, second] = keys.map((publicKey) => ({ publicKey, address: new Address(0, publicKey) })) as [
  object,
  object,
];
const state = (...addresses: object[]) => ({ addresses, selected: 0 }) as AppState;
const testnet = { isTestnet: true };
const register = (of: AppState) => registerForPush(of, testnet, new AbortController().signal);

test('two accounts on testnet give four addresses', async () => {
  await register(state(first, second));
  expect(posted.map(({ addresses }) => addresses)).toEqual([
    keys.flatMap((key) => [new Address(0, key).toString({ testOnly: true }), solanaAddressFromPublicKey(key)]),
  ]);
});

test('who refuses is asked once; who has no wallet is not asked', async () => {
  standInNotifications.answer = 'denied';
  await register(state());
  expect(outsideCalls).toEqual([]);
  await register(state(first));
  // A refusal gives no token but raises nothing, so the retry has no reason for a second round.
  expect(outsideCalls.filter(({ name }) => name === 'askPermission')).toHaveLength(1);
  expect(posted).toEqual([]);
});

test('a reset takes back what stands under the old key, and asks for nothing', async () => {
  // Nobody has been asked yet, so the permission isn't granted and it returns before it wants a
  // token.
  await unregisterFromPush();
  expect([posted, outsideCalls]).toEqual([[], []]);

  await register(state(first));
  // Not awaited on purpose: the call has already asked for the key pair when the next line clears
  // the storage. It must keep using that pair to the end.
  const end = unregisterFromPush();
  storage.clearAll();
  await end;
  await register(state());
  const keys = posted.map(({ appPublicKey }) => appPublicKey);
  // One account gives two addresses, then the reset sends an empty list. The last call sends one
  // too, under a new key: the permission is granted by now, so it registers even without accounts.
  expect(posted.map(({ addresses }) => addresses.length)).toEqual([2, 0, 0]);
  expect([keys[1] === keys[0], keys[2] === keys[0]]).toEqual([true, false]);
});

test('a browser tells the service nothing', async () => {
  Object.assign(standInNotifications, untouched);
  await register(state(first));
  expect(posted).toEqual([]);
});

test.each([
  `Notification registration failed: "Push Notifications" capability hasn't been added`,
  'no valid “aps-environment” entitlement string found for application',
  'Unable to get Firebase Messaging instance. Did you configure `googleServicesFile` path in app config?',
])('a build without the capability gives up at once: %s', async (message) => {
  // Registration ends without an error only because `getToken` turns this one into undefined.
  vi.spyOn(notifications, 'getPushToken').mockRejectedValue(new Error(`Error: ${message}.`));
  await register(state(first));
  expect(posted).toEqual([]);
});

test('an account that is added during a retry ends the older run', async () => {
  status = 500;
  const changed = new AbortController();
  // Stands in for the pause between two attempts, so the abort falls after the first failure and
  // before a second request.
  const wait = async () => changed.abort();
  const older = registerForPush(
    state(first),
    testnet,
    changed.signal,
    createBackoff({ clock: { random: () => 1, wait } }),
  );
  await expect(older).rejects.toThrow();
  status = 200;
  await register(state(first, second));
  // The older run got out one request with two addresses, the newer one a request with four.
  expect(posted.map(({ addresses }) => addresses.length)).toEqual([2, 4]);
});
