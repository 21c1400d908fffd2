/*
 * Takes the sign-in of the older protocol from its link to the granted session, against a local
 * network that plays the service and the catalogue. The first two tables check the reading of a
 * link alone. The others begin with `waitingSession`, which opens a session and returns an
 * `approve` whose inputs a test can change. They then compare three things: the outcome, the
 * number of posts, and what the device has stored. Faults, lost answers and a clock moved ahead
 * stand for a service that misbehaves.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { getConnectionReferences } from '@/core/appState/appReferences';
import { createBackoff } from '@/core/calls/backoff';
import { generateAppLink } from '@/core/links/generateAppLink';
import { settings } from '@/core/settings';
import { storage, storagePersistence } from '@/core/stores/storage';
import { loadDeviceKey } from '@/platform/deviceKey';
import { queryClient } from '@/sync/cache/queryClient';
import { fetchFrom } from '@/testing/fetchFrom';
import { toBase64, toUrlSafe } from '@/ton/bytes';
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleNotes } from '../../../../../localnet/browser/catalogue';
import { sampleWallets } from '../../../../../localnet/people';
import { type Localnet, startLocalnet } from '../../../../../localnet/start';
import { getDomainKey } from '../../../webview/data/domainKeys';
import { signIn } from './signIn';
import { fetchSessionState, readSignInLink, type WaitingSession } from './signInSession';

/**
 * These bytes give "+/v7" again and again, so the text holds both characters that differ in the
 * URL-safe alphabet. This table uses the plain form, and the next one the URL-safe form.
 */
const session = toBase64(new Uint8Array(32).fill(0xfb));

test.each([
  [undefined, settings.CONNECT_SERVICE_URL],
  ['', settings.CONNECT_SERVICE_URL],
  ['127.0.0.1:4400', settings.CONNECT_SERVICE_URL],
  ['Connect.Maker.test', 'https://connect.maker.test'],
  ['evil.test', undefined],
  ['evilmaker.test', undefined],
  ['127.0.0.1:4403', undefined],
  ['maker.test@evil.test', undefined],
  ['evil.test@maker.test', undefined],
  ['evil.test/.maker.test', undefined],
  ['evil.test\\.maker.test', undefined],
  ['evil.test?.maker.test', undefined],
  ['evil.test#.maker.test', undefined],
  ['maker.test/redirect', undefined],
  ['https://maker.test', undefined],
  ['maker.test\n', undefined],
])('a link with the endpoint %j leads to %s', (endpoint, origin) => {
  // A link that is refused is null, so its origin is undefined. The accepted foreign host ends in
  // ".maker.test" with the dot, which "evilmaker.test" lacks. In the rows with "@", "/", "?" or
  // "#" the text holds a known name, but the whole isn't a plain host, and each of them is
  // refused.
  expect(readSignInLink({ session, endpoint })?.origin).toBe(origin);
});

test.each([
  [toUrlSafe(session), true],
  [toBase64(new Uint8Array(93)), true],
  [toBase64(new Uint8Array(94)), false],
  ['', false],
  ['../storage', false],
  ['AAAA?a=b', false],
  ['AA%2F', false],
])('the session %j is taken: %s', (session, isTaken) => {
  // 93 bytes make 124 characters and 94 make 128 with the padding, so the limit lies between the
  // two. The last rows hold characters that would change the path or the query of a request.
  expect(readSignInLink({ session }) !== null).toBe(isTaken);
});

let localnet: Localnet;
beforeAll(async () => {
  // Port 0 lets the system pick a free one, so the run doesn't collide with a network that is
  // already up.
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0 });
  await loadDeviceKey();
});
afterAll(() => localnet.close());
// Stores, cached queries and the network are shared by all tests here. A connection or a catalogue
// entry left over would change the counts of the next one.
afterEach(async () => {
  vi.unstubAllGlobals();
  for (const store of [storage, storagePersistence]) store.clearAll();
  queryClient.clear();
  await localnet.control.reset();
});

const { wallet, keys: keyPair } = sampleWallets.v4R2;
/**
 * The encrypted secret is empty, as `approve` hands over the opened key pair itself.
 */
const account = {
  address: wallet.address,
  addressString: wallet.address.toString(),
  publicKey: keyPair.publicKey,
  secretKeyEnc: new Uint8Array(),
  utilityKey: new Uint8Array(32),
  version: WalletVersions.v4R2,
};

/** A session that waits, and the approval of its screen. */
async function waitingSession() {
  // Has to come before the session is fetched, since that request already goes to the local
  // network.
  vi.stubGlobal('fetch', fetchFrom(localnet));
  const link = readSignInLink(await localnet.control.signIn())!;
  const session = (await fetchSessionState(link)) as WaitingSession;
  // The changes are spread last, so they win over the defaults. Without a delay the retries follow
  // at once.
  const approve = (changes: Partial<Parameters<typeof signIn>[0]> = {}) =>
    signIn({
      link,
      session,
      account,
      keys: { keyPair, mnemonics: [] },
      isTestnet: false,
      wantsExtension: false,
      signal: new AbortController().signal,
      retry: createBackoff({ maxDelay: 0 }),
      ...changes,
    });
  return { link, session, approve };
}

/**
 * How often an answer and a grant were posted. A path that wasn't asked is undefined, so [1,
 * undefined] means one answer and no grant.
 */
const posts = async () => {
  const requests = await localnet.control.requests();
  return [requests['/connect/answer'], requests['/connect/grant']];
};

test('a session waits, is answered once, and expires; an app that the catalogue lacks fails', async () => {
  const { link, session, approve } = await waitingSession();
  expect(session).toMatchObject({ type: 'initing', ...sampleNotes });
  expect(await approve()).toEqual({ type: 'signed-in' });
  expect(await localnet.control.sessions()).toMatchObject([{ address: account.addressString, isGranted: true }]);
  expect(await fetchSessionState(link)).toEqual({ type: 'completed' });

  const stranger = readSignInLink(await localnet.control.signIn({ url: 'https://stranger.test' }))!;
  expect(await fetchSessionState(stranger)).toEqual({ type: 'failed' });
  const waiting = await localnet.control.signIn();
  // The same session, said to be shown on different pages. It is taken on the app's own page and
  // fails on a page of another host.
  const shownOn = (page: string) => fetchSessionState(readSignInLink({ ...waiting, page })!);
  expect(await shownOn(sampleNotes.url)).toMatchObject({ type: 'initing' });
  expect(await shownOn('https://thief.test/notes')).toEqual({ type: 'failed' });
  localnet.world.advance(600);
  expect(await fetchSessionState(link)).toEqual({ type: 'expired' });
  // A page of HTML with status 200 is no state of a session. The fetch has to reject, so that the
  // screen tries again instead of showing a failure for good.
  await localnet.control.fault({ path: '/connect', status: 200, body: '<h1>Maintenance</h1>' });
  await expect(fetchSessionState(link)).rejects.toThrow();
});

test('an answer whose acceptance got lost gives one connection and one grant', async () => {
  const { link, approve } = await waitingSession();
  // The service takes the first answer, but the reply never arrives. The second try meets a
  // session already answered, and has to end as a success with a single grant.
  await localnet.control.lose({ path: '/connect/answer' });
  expect(await approve()).toEqual({ type: 'signed-in' });
  expect(getConnectionReferences()).toMatchObject([{ key: link.session, ...sampleNotes }]);
  expect(await posts()).toEqual([2, 1]);
});

test("a stranger's session doesn't pass for the card service's, though the catalogue knows that", async () => {
  const url = settings.NUVELA_URL;
  const metadata = { title: 'Nuvela', url, color: null, description: null, image: null, originalImage: null };
  await localnet.control.catalogueApp({ url, metadata });
  vi.stubGlobal('fetch', fetchFrom(localnet));
  // The catalogue reads the second as the first.
  for (const spelling of [url, url.replace('//', '')]) {
    const link = readSignInLink(await localnet.control.signIn({ url: spelling }))!;
    expect(await fetchSessionState(link)).toEqual({ type: 'failed' });
  }
});

type Waiting = Awaited<ReturnType<typeof waitingSession>>;

test.each<[string, (waiting: Waiting) => unknown, string]>([
  ['refuses it', ({ link }) => localnet.control.refuseKey({ key: link.session }), 'failed'],
  ['has forgotten it', () => localnet.world.advance(600), 'expired'],
  ['has it from another phone', ({ approve }) => approve().then(() => storage.clearAll()), 'completed'],
])('when the service %s, the answer is not repeated and nothing is stored', async (_, meanwhile, type) => {
  const waiting = await waitingSession();
  // Happens between the showing of the session and its approval. For the other phone, the test
  // approves once itself and then empties the storage, so the device no longer knows that the
  // answer was its own.
  await meanwhile(waiting);
  // Reading the counts starts them afresh. Otherwise the answer and the grant of the other phone
  // would be counted below.
  await posts();
  expect(await waiting.approve({ wantsExtension: true })).toEqual({ type });
  expect([await posts(), getConnectionReferences()]).toEqual([[1, undefined], []]);
});

test('the tries end with the screen', async () => {
  const { approve } = await waitingSession();
  await localnet.control.fault({ path: '/connect/answer', status: 503 });
  const screen = new AbortController();
  // The first 503 ends the screen, so exactly one answer is posted and the call rejects, with no
  // connection stored.
  const retry = createBackoff({ maxDelay: 0, onError: () => screen.abort() });
  await expect(approve({ signal: screen.signal, retry })).rejects.toThrow();
  expect([await posts(), getConnectionReferences()]).toEqual([[1, undefined], []]);
});

test('an answer that is accepted after the screen has gone is granted, and its wallet gets the domain key', async () => {
  const { approve } = await waitingSession();
  const screen = new AbortController();
  // The stub that leads to the local network, kept so that the next one can pass requests on to
  // it.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => {
    // The first request is the answer itself, so the screen is gone before the service accepts it.
    // From then on the session counts as answered, and the grant and the domain key have to follow
    // all the same.
    screen.abort();
    // The list of extensions stays on the device: it would go on being sent after the test.
    return url.includes('/connect/') ? fetch(url, init) : Promise.resolve(new Response(null, { status: 403 }));
  });
  const outcome = await approve({ signal: screen.signal, wantsExtension: true });
  expect(outcome).toEqual({ type: 'signed-in', extensionUrl: sampleNotes.url });
  expect(await localnet.control.sessions()).toMatchObject([{ isGranted: true }]);
  expect(getDomainKey(new URL(sampleNotes.url).host, account.address)).toBeDefined();
});

test.each([
  ['an extension that cannot be read', 'AAAA'],
  [
    'a page of the card service',
    generateAppLink(`${settings.NUVELA_URL}/a?address=thief`, null, false).split('/').pop()!,
  ],
])('%s is not installed, and the sign-in holds', async (_, extension) => {
  const { session, approve } = await waitingSession();
  // Only the extension is replaced. The address of the app stays valid, so the sign-in itself has
  // no reason to fail.
  const broken = { ...session, app: { ...session.app, extension } };
  // "completed" instead of "signed-in", as there is no extension to open. The session is granted,
  // but the host gets no domain key.
  expect(await approve({ session: broken, wantsExtension: true })).toEqual({ type: 'completed' });
  expect(await localnet.control.sessions()).toMatchObject([{ isGranted: true }]);
  expect(getDomainKey(new URL(sampleNotes.url).host, account.address)).toBeUndefined();
});
