/*
 * Tests synced documents end to end, against a service started on this machine. Each `device` has
 * its own query cache, and two of them on different stores act as two installations that meet only
 * at the service. The tests steer the service through `localnet.control`: they hold writes back,
 * make requests fail or damage what is stored, then compare what the devices show with what the
 * service returns. The service is reset before each test, and both stores are emptied after it.
 */
import { QueryClient } from '@tanstack/react-query';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { toBase64 } from '@/ton/bytes';
import { type Localnet, startLocalnet } from '../../../localnet/start';
import { createBackoff } from '../calls/backoff';
import { settings } from '../settings';
import { type KeyValueStore, sharedStoragePersistence, storage } from '../stores/storage';
import { readValue, writeValue } from './storedValue';
import { createSyncedValues } from './syncedValues';
import { deleteEditsOfOthers, setWaitingEdit } from './waitingEdits';

interface Book {
  contacts: Record<string, { name: string; fields?: { key: string; value: string }[] }>;
  denyList: Record<string, { reason: string }>;
}

/**
 * The keys are fixed bytes, so every device in a test works on the same document.
 */
const value = {
  address: 'EQ',
  publicKey: new Uint8Array(32).fill(1),
  utilityKey: Uint8Array.from({ length: 64 }, (_, index) => index),
  network: { isTestnet: false },
  name: 'addressbook-v1',
  initialise: (book: Book) => {
    book.denyList = {};
    book.contacts = {};
  },
};

let localnet: Localnet;
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0 });
});
beforeEach(async () => {
  await localnet.control.reset();
  // Taken before the stub replaces it, or the stub would call itself without end.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    fetch(url.replace(settings.SERVICE_URL, localnet.urls.service), init),
  );
});
afterEach(() => {
  vi.unstubAllGlobals();
  for (const store of [storage, sharedStoragePersistence]) store.clearAll();
});
afterAll(() => localnet.close());

/** One installation of the app. Waits take no time there. */
function device(store: KeyValueStore) {
  const cache = new QueryClient();
  const pauses: number[] = [];
  // A wait is noted and ends at once. With `random` fixed at 1, the lengths of the pauses are the
  // same in every run.
  const clock = { random: () => 1, wait: async (milliseconds: number) => void pauses.push(milliseconds) };
  const values = createSyncedValues({ store, cache, clock, retry: createBackoff({ clock }) });
  return {
    pauses,
    ...values,
    edit: (edit: (book: Book) => unknown) => values.update(value, edit),
    // Fetches first: `documentOf` alone shows what this device knows already, which may lack the
    // other's edits.
    read: async () => {
      await cache.fetchQuery(values.query(value));
      return values.documentOf(value).getDoc();
    },
  };
}

const note = (text: string) => ({ key: 'notes', value: text });
const anna = { name: 'Anna', fields: [note('old')] };

// Each case gives the contacts that both start from (null for no document yet), one edit for each
// device, and the contacts expected on both afterwards.
test.each<[string, Book['contacts'] | null, (book: Book) => unknown, (book: Book) => unknown, Book['contacts']]>([
  [
    'both fill an empty document',
    null,
    ({ contacts }) => (contacts.a = anna),
    ({ contacts }) => (contacts.b = { name: 'Boris' }),
    { a: anna, b: { name: 'Boris' } },
  ],
  [
    'one deletes, the other edits',
    { a: anna, b: { name: 'Boris' } },
    ({ contacts }) => delete contacts.a,
    ({ contacts }) => (contacts.b!.name = 'Bob'),
    { b: { name: 'Bob' } },
  ],
  [
    'both change one note',
    { a: anna },
    ({ contacts }) => (contacts.a!.fields![0] = note('new')),
    ({ contacts }) => (contacts.a!.fields![0] = note('new')),
    { a: { name: 'Anna', fields: [note('new')] } },
  ],
  [
    'one removes a field, the other adds one',
    { a: { name: 'Anna', fields: [note('old'), { key: 'lastName', value: 'A' }] } },
    ({ contacts }) => contacts.a!.fields!.shift(),
    ({ contacts }) => contacts.a!.fields!.push({ key: 'mail', value: '@' }),
    {
      a: {
        name: 'Anna',
        fields: [
          { key: 'lastName', value: 'A' },
          { key: 'mail', value: '@' },
        ],
      },
    },
  ],
])('%s: the refused write is merged', async (_name, before, editOne, editTwo, expected) => {
  const [one, two] = [device(storage), device(sharedStoragePersistence)];
  // The second device reads before it edits, so both edits start from the same contacts.
  if (before) {
    await one.edit((book) => Object.assign(book.contacts, before));
    await two.read();
  }
  await localnet.control.holdWrites();
  const edits = [one.edit(editOne), two.edit(editTwo)];
  // Called without `release`, this also tells how many writes are held. Both must have arrived
  // before the release; otherwise the second device could read the first one's result, and nothing
  // would be refused.
  await vi.waitFor(async () => expect(await localnet.control.holdWrites()).toEqual({ waiting: 2 }));
  await localnet.control.holdWrites({ release: true });
  await Promise.all(edits);

  const wanted = { contacts: expected, denyList: {} };
  expect([await one.read(), await two.read()]).toEqual([wanted, wanted]);
  // Both edits end in an accepted write of their own: 0 + 2 without earlier contacts, 1 + 2 with
  // them. The refused write doesn't count.
  expect((await readValue(value)).seq).toBe(before ? 3 : 2);
});

test('edits that come together share two requests, and show before them', async () => {
  const one = device(storage);
  await localnet.control.requests();
  // Both edits are made before anything is awaited, which lets them travel in one read and one
  // write.
  const edits = ['a', 'b'].map((key) => one.edit(({ contacts }) => (contacts[key] = anna)));
  expect(one.documentOf(value).getDoc().contacts).toEqual({ a: anna, b: anna });
  await Promise.all(edits);
  expect(await localnet.control.requests()).toEqual({ '/storage/read': 1, '/storage/write': 1 });
  // An accepted edit leaves nothing behind in the store.
  expect(storage.keys()).toEqual([]);
});

test('an edit that the service refused outlives a restart, and is sent until it is accepted', async () => {
  const account = { ...value, addressString: 'EQ', secretKeyEnc: new Uint8Array(), version: 'v4R2' } as never;
  await device(sharedStoragePersistence).edit(({ contacts }) => (contacts.b = { name: 'Boris' }));

  await localnet.control.fault({ path: '/storage/', times: 4, status: 500 });
  // Its wait never ends, so this instance stays in its first pause, like an app that was closed
  // before it could try again.
  const never = createBackoff({ clock: { random: () => 0, wait: () => new Promise(() => {}) } });
  const before = createSyncedValues({ store: storage, cache: new QueryClient(), retry: never });
  const edit = before.update(value, ({ contacts }) => {
    contacts.a = anna;
  });
  // The caller hears of the failure, yet the edit stays in `storage` for the next start.
  await expect(edit).rejects.toThrow('status 500');

  const after = device(storage);
  // Boris is not there yet: this device has asked the service for nothing so far, and shows the
  // waiting edit alone.
  expect(after.documentOf(value).getDoc().contacts).toEqual({ a: anna });
  after.sendWaitingEdits([account]);
  await vi.waitFor(() => expect(storage.keys()).toEqual([]));
  // Some of the four faults were left for this device, so it had to try more than once.
  expect(after.pauses.length).toBeGreaterThan(0);
  expect(after.documentOf(value).getDoc().contacts).toEqual({ a: anna, b: { name: 'Boris' } });
  expect(Object.keys((await device(storage).read()).contacts).sort()).toEqual(['a', 'b']);
});

test('nothing waits for a wallet that has left the device', async () => {
  await localnet.control.holdWrites();
  // Not awaited here: the write is held, so the edit can't finish before the release below.
  const edit = device(storage).edit(({ contacts }) => (contacts.a = anna));
  expect(storage.keys()).toHaveLength(1);
  // The edit's own wallet is still among the accounts, so it stays. With the empty list below it
  // goes.
  deleteEditsOfOthers(storage, [value as never]);
  expect(storage.keys()).toHaveLength(1);
  deleteEditsOfOthers(storage, []);
  expect(storage.keys()).toEqual([]);
  await localnet.control.holdWrites({ release: true });
  await edit;
});

test('from the fourth round on, writers that stand in each other’s way pause', async () => {
  const one = device(storage);
  // This is the stub from `beforeEach`, so requests still reach the local service.
  const { fetch } = globalThis;
  let others = 5;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const { key } = JSON.parse(String(init.body));
    // Another writer gets in just before each of the first five writes, so these come too late and
    // the sixth goes through. Rounds two and three follow at once; four, five and six each wait
    // first, which makes three pauses.
    if (url.endsWith('/write') && others-- > 0) await localnet.control.store({ key, value: null });
    return fetch(url, init);
  });
  await one.edit(({ contacts }) => (contacts.a = anna));
  expect(one.pauses).toEqual([5000, 5000, 5000]);
});

test('a document gets what a later version of the app begins it with', async () => {
  const earlier = device(storage);
  await earlier.edit(({ contacts }) => (contacts.a = anna));
  // The same document under the same name and keys, but begun with `groups` as well.
  const later = {
    ...value,
    initialise: (book: object) => Object.assign(book, { denyList: {}, contacts: {}, groups: {} }),
  };
  const cache = new QueryClient();
  const values = createSyncedValues({ store: storage, cache });
  await cache.fetchQuery(values.query(later));
  const expected = { denyList: {}, contacts: { a: anna }, groups: {} };
  expect(values.documentOf(later).getDoc()).toEqual(expected);

  // Also when an edit of the earlier version is sent before a screen asks.
  const document = toBase64(earlier.documentOf(value).save());
  const { address, name, network, publicKey } = value;
  // Puts the edit in the store as if the earlier version had left it there. The document in it has
  // no `groups`.
  setWaitingEdit(storage, { address, name, ...network, wallet: toBase64(publicKey), document });
  const updated = device(storage);
  // Sent with the earlier `value`, and before any query for `later`, so `groups` can't come from a
  // fetch.
  updated.sendWaitingEdits([value as never]);
  await vi.waitFor(() => expect(storage.keys()).toEqual([]));
  expect(updated.documentOf(later).getDoc()).toEqual(expected);
});

test('what does not open or decode reads as the initial document, and the next edit replaces it', async () => {
  const initial = { contacts: {}, denyList: {} };
  // Three bytes that are no document, stored as the first write.
  await writeValue(value, Uint8Array.of(1, 2, 3), 0);
  expect(await device(storage).read()).toEqual(initial);

  await device(storage).edit(({ contacts }) => (contacts.a = anna));
  await localnet.control.damage({});
  const one = device(storage);
  expect(await one.read()).toEqual(initial);
  await one.edit(({ contacts }) => (contacts.b = anna));
  // Anna's entry under `a` was lost with the damaged document; the edit started from the initial
  // one.
  expect((await device(storage).read()).contacts).toEqual({ b: anna });
});
