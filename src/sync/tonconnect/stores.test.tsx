/*
 * Checks what connecting, disconnecting and forgetting apps leave in the persisted stores. Tests
 * connect apps through the rig, then renew the root store, which makes the state be read from
 * storage again as after a restart. What is read back is compared with the raw entries, so both
 * lost data and leftovers show up.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { renewRootStore } from '@/core/stores/rootStore';
import { storage, storagePersistence } from '@/core/stores/storage';
import { getDeviceKey } from '@/platform/deviceKey';
import { fileRequest, pendingRequestsOf } from '@/screens/tonconnect/data/pendingRequests';
import { disconnectApp } from '@/screens/tonconnect/data/sessions';
import { connectApp, freshDevice, mine, other, replyItems } from '@/testing/connectRig';
import { extensionKey } from '../apps/extensions';
import { appsOf, connectionsOf, findSession, removeInjectedConnection } from './connectedApps';
import { forgetConnectedApps, noteServedRequest, rereadConnections, setLastEventId } from './stores';

// With `spy` the real function runs until a test overrides it; `mockReset` brings it back.
vi.mock('@/platform/deviceKey', { spy: true });

const address = `${mine}`;
const ENTRY = `${address}/connectConnectedApps`;
const shop = extensionKey('https://shop.example');
const request = (from: string) => ({ method: 'signData' as const, params: ['{}'] as [string], id: '1', from });
/**
 * Both stores as "key=value" texts, so that one comparison shows any entry added, changed or
 * removed.
 */
const everything = () =>
  [storage, storagePersistence].flatMap((store) => store.keys().map((key) => `${key}=${store.getString(key)}`));

beforeEach(async () => {
  vi.mocked(getDeviceKey).mockReset();
  await freshDevice();
});

test('a session outlives a restart, and its secret is nowhere in the stores', () => {
  const { id, session } = connectApp();
  renewRootStore();
  expect(findSession(address, id)).toMatchObject({ session, connectedApp: { name: 'Shop' } });
  expect(findSession(`${other}`, id)).toBeNull();
  const stored = everything().join();
  // The part of the entry after its first colon is also decoded from base64, since a secret that
  // was merely encoded would not show up in the raw text.
  expect(stored + atob(storagePersistence.getString(ENTRY)!.split(':')[1]!)).not.toContain(
    session.sessionKeyPair.secretKey,
  );
});

test('plain text is read without its bad items, and sealed at the next change', () => {
  const { session } = connectApp();
  const bad = { type: 'injected', replyItems: [{ name: 'passport' }] };
  // One list with an unfit item before a good one, and a key whose value is no list. Only the good
  // session may come through.
  storagePersistence.set(ENTRY, JSON.stringify({ [shop]: [bad, session], broken: 7 }));
  renewRootStore();
  expect(connectionsOf(address)[shop]).toEqual([session]);

  // Connecting another app rewrites the wallet's whole entry, so the shop's session is sealed
  // along with it.
  connectApp({ url: 'https://games.example' });
  expect(everything().join()).not.toContain(session.sessionKeyPair.secretKey);
  renewRootStore();
  expect(connectionsOf(address)[shop]).toEqual([session]);
});

test('while the device key is unreadable nothing is lost, and one that is gone starts empty', () => {
  const { id } = connectApp();
  const before = everything();
  // A key that throws differs from one that is gone: the entry can still be opened later, so it
  // has to stay as it is.
  vi.mocked(getDeviceKey).mockImplementation(() => {
    throw new Error('Locked');
  });
  renewRootStore();
  expect(findSession(address, id)).toBeNull();
  // Both changes must raise before they write. Saving over the entry now would replace sessions
  // that merely couldn't be read.
  expect(() => connectApp({ url: 'https://games.example' })).toThrow('Locked');
  expect(() => disconnectApp(address, 'https://shop.example')).toThrow('Locked');
  expect(everything()).toEqual(before);

  vi.mocked(getDeviceKey).mockReset();
  // Reads the entry again within the same root store, so no restart is needed once the key is
  // back.
  rereadConnections();
  expect(findSession(address, id)).not.toBeNull();

  // As on a phone that was set up from another one's backup: these apps can't reach it any more.
  vi.mocked(getDeviceKey).mockReturnValue(new Uint8Array(32));
  renewRootStore();
  rereadConnections();
  // Here the key can be read but doesn't open the entry, so the entry itself is removed too.
  expect([appsOf(address), storagePersistence.keys()]).toEqual([{}, []]);
  const { session } = connectApp();
  expect(connectionsOf(address)).toEqual({ [shop]: [session, { type: 'injected', replyItems }] });
});

test('connecting again with a client id replaces its session, and can be taken back', () => {
  const first = connectApp();
  const beside = connectApp();
  const before = [appsOf(address), connectionsOf(address)];
  // The host in capitals gives the same key, so this updates the shop's record, which keeps its
  // earlier `url`.
  const again = connectApp({ url: 'https://SHOP.example', keys: first.keys });
  expect(Object.values(appsOf(address))).toMatchObject([{ url: 'https://shop.example' }]);
  removeInjectedConnection(address, 'https://shop.example/basket');
  // The replaced session leaves its place and the new one goes to the end: first, beside becomes
  // beside, again. The injected connections are gone, as the path of the URL doesn't count.
  expect(connectionsOf(address)[shop]).toEqual([beside.session, again.session]);
  // Undo puts back the list from before the connect, so the injected connections removed in
  // between return as well.
  again.undo();
  expect([appsOf(address), connectionsOf(address)]).toEqual(before);
});

test('a disconnect tells each session of the app, and leaves nothing that connecting again would revive', async () => {
  const sessions = [connectApp(), connectApp()];
  const games = connectApp({ url: 'https://games.example' });
  for (const { id } of [...sessions, games]) fileRequest(address, request(id));
  disconnectApp(address, 'https://shop.example/basket', '7');

  // The id is passed as the text '7' and sent as a number. Each session hears exactly one event.
  for (const one of sessions) expect(await one.takeHeard()).toEqual([{ event: 'disconnect', id: 7, payload: {} }]);
  expect(await games.takeHeard()).toEqual([]);
  connectApp();
  renewRootStore();
  // The old session is still on record, but marked as ended, so the shop's new record doesn't give
  // it access again.
  expect(findSession(address, sessions[0]!.id)?.connectedApp).toBeNull();
  expect(pendingRequestsOf(address)).toEqual([request(games.id)]);
});

test('a forgotten wallet leaves no entry, and takes none of another', () => {
  const kept = connectApp({ wallet: other });
  // Taken while only the other wallet has data. Everything filed below for the first one, down to
  // its event id and served mark, has to vanish for the two to match.
  const before = everything();
  fileRequest(address, request(connectApp().id));
  setLastEventId(address, '5');
  noteServedRequest(address, 'mark');
  forgetConnectedApps([address]);
  expect(everything()).toEqual(before);
  expect([appsOf(address), connectionsOf(address), pendingRequestsOf(address)]).toEqual([{}, {}, []]);
  expect(findSession(`${other}`, kept.id)).not.toBeNull();
});
