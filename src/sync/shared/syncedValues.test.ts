/*
 * Plays several installations of the app against one local service and checks that their edits of
 * a shared value all arrive, in the right order and once. Each `device` has a query cache of its
 * own, so it learns of another's edits through the service alone. The two stores belong to the
 * whole process: a test gives each device its own one, or hands the same one on to play a restart.
 * `localnet.control` holds back writes, makes requests fail or spoils what is stored. An empty
 * store is the sign that no edit is waiting any more.
 */
import { QueryClient, QueryObserver } from '@tanstack/react-query';
import { afterAll, afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { createBackoff } from '@/core/calls/backoff';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import { doEncrypt } from '@/core/secrets/seal';
import { settings } from '@/core/settings';
import { type KeyValueStore, sharedStoragePersistence, storage } from '@/core/stores/storage';
import { loadDeviceKey } from '@/platform/deviceKey';
import { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import { WalletVersions } from '@/ton/wallets/versions';
import { type Localnet, startLocalnet } from '../../../localnet/start';
import { type AddressBook, findContact, putContact } from '../parties/contacts';
import { readValue, writeValue } from './storedValue';
import { createSyncedValues } from './syncedValues';
import { deleteEditsOfOthers, setWaitingEdit } from './waitingEdits';

interface Book {
  contacts: Record<string, { name: string; fields?: { key: string; value: string }[] }>;
  denyList: Record<string, { reason: string }>;
}

/**
 * All devices use this utility key, network and name, so they read and write the same stored
 * value.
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
  // Port 0 lets the system choose a free one. `localnet.urls` tells where the service then is.
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0 });
});
beforeEach(async () => {
  await localnet.control.reset();
  // Taken after `afterEach` has removed the last stub, so the replacements don't pile up from test
  // to test.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    fetch(url.replace(settings.SERVICE_URL, localnet.urls.service), init),
  );
});
afterEach(() => {
  vi.unstubAllGlobals();
  // An edit left waiting here would turn up in the next test.
  for (const store of [storage, sharedStoragePersistence]) store.clearAll();
});
afterAll(() => localnet.close());

/**
 * Repeats the check until it no longer raises, for ten seconds at most.
 */
const until = (check: () => unknown) => vi.waitFor(check, { timeout: 10_000 });

/** One installation of the app. Waits take no time there. */
function device(store: KeyValueStore) {
  const cache = new QueryClient();
  const pauses: number[] = [];
  // A fixed `random` makes the pauses predictable. `wait` notes how long it should have taken and
  // returns at once.
  const clock = { random: () => 1, wait: async (milliseconds: number) => void pauses.push(milliseconds) };
  const values = createSyncedValues({ store, cache, clock, retry: createBackoff({ clock }) });
  return {
    pauses,
    ...values,
    edit: (edit: (book: Book) => unknown) => values.update(value, edit),
    // Fetches through the query, then takes the document from `values`, which also has the edits
    // of this device.
    read: async () => {
      await cache.fetchQuery(values.query(value));
      return values.documentOf(value).getDoc();
    },
  };
}

const note = (text: string) => ({ key: 'notes', value: text });
const anna = { name: 'Anna', fields: [note('old')] };

// Each row has the contacts before, one edit for each device, and the contacts that both must end
// with. Which write is accepted first is left open, so a row has to hold in either order. In the
// last one, the first device deletes item 0 and the second inserts behind item 1: `lastName` stays
// between them, and `mail` follows it.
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
  if (before) {
    // Both devices then start from the same document, and their edits are changes to the same
    // things.
    await one.edit((book) => Object.assign(book.contacts, before));
    await two.read();
  }
  // Neither write is answered until both have reached the service. So both rest on the same `seq`,
  // and the second to be handled is refused.
  await localnet.control.holdWrites();
  const edits = [one.edit(editOne), two.edit(editTwo)];
  // Called again, it tells how many writes are waiting.
  await until(async () => expect(await localnet.control.holdWrites()).toEqual({ waiting: 2 }));
  await localnet.control.holdWrites({ release: true });
  await Promise.all(edits);

  const wanted = { contacts: expected, denyList: {} };
  expect([await one.read(), await two.read()]).toEqual([wanted, wanted]);
  // A refused write doesn't count: one for each edit, and one more where the contacts before had
  // to be written.
  expect((await readValue(value)).seq).toBe(before ? 3 : 2);
});

const friend = 'EQBvpWAdIMYj6BfrHqYnpmrYIQC46nXRxTO69tR9HZfZF39W';
const asBook = (book: Book) => book as AddressBook;
const save =
  (name: string, fields: Book['contacts'][string]['fields'] = []) =>
  (book: Book) =>
    putContact(asBook(book), friend, { name, fields }, value.network);
/**
 * Appends without looking at what is there, so doing it twice would leave two notes. It needs the
 * contact to exist.
 */
const push = (text: string) => (book: Book) => book.contacts[friend]!.fields!.push(note(text));

// Here the order is fixed: the first edit is at the service before the second is made. Saving a
// contact again replaces its note, as the fourth row shows, while two pushes are both kept, the
// earlier one first.
test.each<[string, (book: Book) => unknown, (book: Book) => unknown, Book['contacts'][string]]>([
  ['both rename', save('Earlier'), save('Later'), { name: 'Later', fields: [] }],
  ['the later one saves what it sees', save('Earlier'), save('Anna'), { name: 'Anna', fields: [] }],
  ['the earlier one removes', ({ contacts }) => delete contacts[friend], save('Later'), { name: 'Later', fields: [] }],
  ['both add one field', save('Anna', [note('a')]), save('Anna', [note('b')]), { name: 'Anna', fields: [note('b')] }],
  ['both add to a list', push('a'), push('b'), { name: 'Anna', fields: [note('a'), note('b')] }],
])('%s: the later edit wins, although its device has not heard of the other', async (_name, earlier, later, wanted) => {
  // A merge alone would be right in every second round.
  for (let round = 0; round < 6; round++) {
    // If chance decided, six rounds in a row would come out right once in 64 times.
    await localnet.control.reset();
    const [one, two] = [device(storage), device(sharedStoragePersistence)];
    await one.edit(save('Anna'));
    // The last that the second device hears before its own edit. It knows nothing of `earlier`.
    await two.read();
    await one.edit(earlier);
    await two.edit(later);
    // Checked without another read: the edit itself must have brought in what the other device
    // wrote.
    expect(two.documentOf(value).getDoc().contacts).toEqual({ [friend]: wanted });
    expect((await one.read()).contacts).toEqual({ [friend]: wanted });
  }
});

test('an edit whose answer was lost is not done twice', async () => {
  const [one, two] = [device(storage), device(sharedStoragePersistence)];
  await one.edit(save('Anna'));
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // The write does reach the service. Only its answer is lost, further down.
    const answer = await fetch(url, init);
    if (!url.endsWith('/write')) return answer;
    // Put back before the second device writes, or its own write would end up in here too.
    vi.stubGlobal('fetch', fetch);
    await two.read();
    // The service's document now has the push and a change on top of it, so it no longer equals
    // what the first device wrote. `UnsentEdits` therefore asks whether it includes that write.
    await two.edit(save('Later'));
    throw new Error('No answer');
  });
  await expect(one.edit(push('a'))).rejects.toThrow('No answer');
  // The first device tries again by itself. Once nothing waits, the push must stand there a single
  // time.
  await until(() => expect(storage.keys()).toEqual([]));
  expect((await two.read()).contacts).toEqual({ [friend]: { name: 'Later', fields: [note('a')] } });
});

test('a field that a merge has left twice is seen once', () => {
  const book = { contacts: { [friend]: { name: 'Anna', fields: [note('a'), note('b')] } }, denyList: {} };
  // Both notes have the same key, and the later one counts.
  expect(findContact(asBook(book), friend, value.network)?.fields).toEqual([note('b')]);
});

test('a refusal is logged once, and its edit waits for the next', async () => {
  const one = device(storage);
  clearAllErrorLogs();
  // Unlike the status 500 further down, this refusal isn't tried again by itself.
  await localnet.control.fault({ path: '/storage/write', times: 1, status: 413 });
  await localnet.control.requests();
  await expect(one.edit(({ contacts }) => (contacts.a = anna))).rejects.toThrow('status 413');
  await one.read();
  // One read belongs to the edit and one to `read`, which doesn't send the refused edit again.
  expect(await localnet.control.requests()).toEqual({ '/storage/read': 2, '/storage/write': 1 });
  expect([getErrorLogs().length, storage.keys().length]).toEqual([1, 1]);

  // This write carries the refused edit along, so `a` arrives with `b`.
  await one.edit(({ contacts }) => (contacts.b = anna));
  expect((await device(sharedStoragePersistence).read()).contacts).toEqual({ a: anna, b: anna });
});

test('a value is read again when the app comes to the front', async () => {
  // With these defaults nothing is fetched again on focus. The query has to ask for it itself.
  const cache = new QueryClient({ defaultOptions: { queries: { staleTime: Infinity, refetchOnWindowFocus: false } } });
  const values = createSyncedValues({ store: storage, cache });
  const observer = new QueryObserver(cache, values.query(value));
  // Focus concerns only queries that somebody observes.
  onTestFinished(observer.subscribe(() => {}));
  // Ends the first read before the other device writes, so that the contact can't have come with
  // it.
  await observer.refetch();
  await device(sharedStoragePersistence).edit(({ contacts }) => (contacts.a = anna));
  cache.getQueryCache().onFocus();
  await until(() => expect(values.documentOf(value).getDoc().contacts).toEqual({ a: anna }));
});

test('a phrase’s wallets share a value: each reads it again when it is selected', async () => {
  const cache = new QueryClient({ defaultOptions: { queries: { staleTime: Number.POSITIVE_INFINITY } } });
  const values = createSyncedValues({ store: storage, cache });
  // Another address with the same keys: one value at the service, but a query for each wallet.
  const other = { ...value, address: 'UQ' };
  await cache.fetchQuery(values.query(value));
  const selected = new QueryObserver(cache, values.query(other));
  onTestFinished(selected.subscribe(() => {}));
  await values.update(other, ({ contacts }) => (contacts.a = anna));

  // This wallet's answer dates from before the edit and never goes stale by itself. Selecting the
  // wallet has to fetch it anew.
  selected.setOptions(values.query(value));
  await until(() => expect(values.documentOf(value).getDoc().contacts).toEqual({ a: anna }));
});

test('edits that come together share two requests, and show before them', async () => {
  const one = device(storage);
  await localnet.control.requests();
  // Both edits are made before either is awaited, so they can go out in one write.
  const edits = ['a', 'b'].map((key) => one.edit(({ contacts }) => (contacts[key] = anna)));
  // Nothing has been awaited yet, so no answer can have come.
  expect(one.documentOf(value).getDoc().contacts).toEqual({ a: anna, b: anna });
  await Promise.all(edits);
  expect(await localnet.control.requests()).toEqual({ '/storage/read': 1, '/storage/write': 1 });
  expect(storage.keys()).toEqual([]);
});

test('an edit that the service refused outlives a restart, and is sent until it is accepted', async () => {
  const account = { ...value, addressString: 'EQ', secretKeyEnc: new Uint8Array(), version: 'v4R2' } as never;
  // Gives the waiting edit something to be merged with when it is sent at last.
  await device(sharedStoragePersistence).edit(({ contacts }) => (contacts.b = { name: 'Boris' }));

  await localnet.control.fault({ path: '/storage/', times: 4, status: 500 });
  // A pause that never ends: this installation makes no further attempt, as if the app had been
  // closed.
  const never = createBackoff({ clock: { random: () => 0, wait: () => new Promise(() => {}) } });
  const before = createSyncedValues({ store: storage, cache: new QueryClient(), retry: never });
  const edit = before.update(value, ({ contacts }) => {
    contacts.a = anna;
  });
  await expect(edit).rejects.toThrow('status 500');

  const after = device(storage);
  // Read from the store alone. Boris is still missing, since this device hasn't asked the service.
  expect(after.documentOf(value).getDoc().contacts).toEqual({ a: anna });
  after.sendWaitingEdits([account]);
  await until(() => expect(storage.keys()).toEqual([]));
  // The faults that are left meet the new device, which has to pause and try again.
  expect(after.pauses.length).toBeGreaterThan(0);
  expect(after.documentOf(value).getDoc().contacts).toEqual({ a: anna, b: { name: 'Boris' } });
  expect(Object.keys((await device(storage).read()).contacts).sort()).toEqual(['a', 'b']);
});

test('nothing waits for a wallet that has left the device', async () => {
  await localnet.control.holdWrites();
  const edit = device(storage).edit(({ contacts }) => (contacts.a = anna));
  // The edit is in the store while its write is still held back.
  expect(storage.keys()).toHaveLength(1);
  // The list names the wallets that stay. This one is among them, so its edit is kept.
  deleteEditsOfOthers(storage, [value as never]);
  expect(storage.keys()).toHaveLength(1);
  deleteEditsOfOthers(storage, []);
  expect(storage.keys()).toEqual([]);
  // Lets the held request end within this test, before the service is reset for the next.
  await localnet.control.holdWrites({ release: true });
  await edit;
});

test('from the fourth round on, writers that stand in each other’s way pause', async () => {
  const one = device(storage);
  const { fetch } = globalThis;
  let others = 5;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const { key } = JSON.parse(String(init.body));
    // Somebody else writes just before each of the first five writes, so their `seq` is out of
    // date on arrival. Reads don't count, as `others` goes down only for a write.
    if (url.endsWith('/write') && others-- > 0) await localnet.control.store({ key, value: null });
    return fetch(url, init);
  });
  await one.edit(({ contacts }) => (contacts.a = anna));
  // Five refusals make six rounds. The first three follow one another at once, and the fourth,
  // fifth and sixth each wait first.
  expect(one.pauses).toEqual([5000, 5000, 5000]);
});

test('a document gets what a later version of the app begins it with', async () => {
  const earlier = device(storage);
  await earlier.edit(({ contacts }) => (contacts.a = anna));
  const later = {
    ...value,
    // `contacts` starts empty here too, yet Anna must stay. `fromEmpty` derives the id of each
    // first change from the member's name, so this is the same change as in the earlier version,
    // and only `groups` is new.
    initialise: (book: object) => Object.assign(book, { denyList: {}, contacts: {}, groups: {} }),
  };
  const cache = new QueryClient();
  const values = createSyncedValues({ store: storage, cache });
  await cache.fetchQuery(values.query(later));
  const expected = { denyList: {}, contacts: { a: anna }, groups: {} };
  expect(values.documentOf(later).getDoc()).toEqual(expected);

  // Also when an edit from before is sent before a screen asks.
  const document = toBase64(earlier.documentOf(value).save());
  const { address, name, network, publicKey } = value;
  // Laid into the store by hand: a waiting document that was saved without `groups`.
  setWaitingEdit(storage, { address, name, ...network, wallet: toBase64(publicKey), document });
  const updated = device(storage);
  // Sent before any query has run, so the device merges it without having been told the later
  // initial document.
  updated.sendWaitingEdits([value as never]);
  await until(() => expect(storage.keys()).toEqual([]));
  expect(updated.documentOf(later).getDoc()).toEqual(expected);
});

test('what does not open or decode reads as the initial document, and the next edit replaces it', async () => {
  const initial = { contacts: {}, denyList: {} };
  // Sealed with the right keys, so it opens, but these bytes are no document.
  await writeValue(value, Uint8Array.of(1, 2, 3), 0);
  expect(await device(storage).read()).toEqual(initial);

  await device(storage).edit(({ contacts }) => (contacts.a = anna));
  // From here on, what is stored doesn't open at all.
  await localnet.control.damage({});
  const one = device(storage);
  expect(await one.read()).toEqual(initial);
  await one.edit(({ contacts }) => (contacts.b = anna));
  // `a` is gone for good: it was only in the damaged value, and the device that wrote `b` had
  // never seen it.
  expect((await device(storage).read()).contacts).toEqual({ b: anna });
});

test('an unsent edit of a wallet that leaves goes on beside the own one of its heir', async () => {
  const address = new Address(0, value.publicKey);
  const heir = { ...value, address, version: WalletVersions.v4R2 } as never;
  // The same value at the service, but under another address, so its edit waits separately from
  // the first one.
  const ofHeir = { ...value, address: address.toString() };
  const values = device(storage);
  // One refusal for each of the two edits below. Both stay in the store.
  await localnet.control.fault({ path: '/storage/write', status: 400, times: 2 });
  await values.update(value, ({ contacts }) => (contacts.a = anna)).catch(() => {});
  await values.update(ofHeir, ({ contacts }) => (contacts.b = anna)).catch(() => {});
  // Written meanwhile by a third device, so handing over must neither lose this nor overwrite it.
  await device(sharedStoragePersistence).edit(({ contacts }) => (contacts.c = anna));

  // The first wallet's edit passes to the heir, whose own edit is waiting too. Both have to be
  // sent.
  values.handOver({ names: [value.address], heir });
  await until(() => expect(storage.keys()).toEqual([]));
  expect((await device(sharedStoragePersistence).read()).contacts).toEqual({ a: anna, b: anna, c: anna });
});

test('a value whose key does not open is read as soon as the wallet has its key anew', async () => {
  await device(storage).edit(({ contacts }) => (contacts.a = anna));
  await loadDeviceKey();
  // Ten milliseconds between attempts, so the failures come quickly.
  const cache = new QueryClient({ defaultOptions: { queries: { retryDelay: 10 } } });
  const { query } = createSyncedValues({ store: sharedStoragePersistence, cache });
  // Address and name stay as they are. Only the utility key differs, and this one can't be opened.
  const lost = { ...value, utilityKey: doEncrypt(new Uint8Array(32), value.utilityKey) };
  const screen = new QueryObserver(cache, query(lost));
  onTestFinished(screen.subscribe(() => {}));
  await until(() => expect(screen.getCurrentResult().failureCount).toBeGreaterThan(0));
  // The query may be between two attempts with the old key. It has to go on with the new one.
  screen.setOptions(query(value));
  await until(() => expect(screen.getCurrentResult().data).toBeTruthy());
});
