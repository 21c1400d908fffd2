/*
 * Runs approvals from the link or page request to what the app hears, with `fetch` replaced by
 * `serve`, which plays the manifest host, the connect service and the bridge. `open` builds and
 * loads an approval over a fake screen; a test then puts a hook into `at` to break or delay one
 * step. What the bridge accepts is decrypted into `heard`, error texts land in `toasts`, and
 * `stored` reads back the saved connections. These are reset before each test, so hooks set in one
 * do not reach the next.
 */
import { base58 } from '@scure/base';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { setAppState, type WalletAccount } from '@/core/appState/appState';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import { getLedgerSelected } from '@/core/appState/ledgerRecords';
import { settings } from '@/core/settings';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { storagePersistence } from '@/core/stores/storage';
import type { TonConnectAuthParams, TonConnectAuthResult } from '@/navigation/params/tonconnect';
import { loadDeviceKey } from '@/platform/deviceKey';
import { currentAccounts } from '@/sync/accounts/namedWallet';
import { queryClient } from '@/sync/cache/queryClient';
import {
  appsOf,
  connectionsOf,
  findSession,
  remoteSessionsIn,
  saveAppConnection,
} from '@/sync/tonconnect/connectedApps';
import { WalletVersions } from '@/ton/wallets/versions';
import type { RemoteConnection } from '@/tonconnect/connectRecords';
import { SessionCrypto } from '@/tonconnect/sessionBox';
import { sampleWallets } from '../../../../localnet/people';
import { verifyConnectAnswer, verifyProof, verifySolanaProof } from '../../../../localnet/tonconnect/verify';
import { createApproval } from './approval';
import { disconnectApp, endOldSessions } from './sessions';

/**
 * `accountOf` gives this public key to each account, so the one key pair that the fake
 * `authenticate` returns signs for whichever wallet is approved.
 */
const { keys } = sampleWallets.v4R2;
const manifestUrl = 'https://files.test/manifest.json';
const manifest = { name: 'App', url: 'https://app.test', iconUrl: 'https://app.test/icon.png' };
/**
 * Shows up one decoding too many: `decodeURIComponent` raises on the bare percent sign, and "%41"
 * would turn into "A". The Cyrillic letters take more than one byte each in UTF-8.
 */
const payload = '100% свежий %41';
const request = { manifestUrl, items: [{ name: 'ton_addr' }, { name: 'ton_proof', payload }] };
/**
 * The app's end of the bridge. Its id goes into the links and its secret opens the answers, so an
 * answer sent to another client id could not be read in `serve`.
 */
const client = new SessionCrypto();
const refusal = (code: number, message: string) => ({ event: 'connect_error', payload: { code, message }, id: 0 });
const canceled = refusal(300, 'Canceled by the user');
const UNKNOWN = 'Unknown error, please try again, or contact support';

/**
 * The encrypted secrets are filler, since the fake `authenticate` hands out the keys without
 * reading them. `testOnly` changes the written address, which is the key that connections are
 * stored under.
 */
function accountOf(name: 'v4R2' | 'v5R1' | 'v5R1Testnet', testOnly = false): WalletAccount {
  const { address } = sampleWallets[name].wallet;
  const version = name === 'v4R2' ? WalletVersions.v4R2 : WalletVersions.v5R1;
  const secrets = { secretKeyEnc: new Uint8Array(1), utilityKey: new Uint8Array(32) };
  return { address, addressString: address.toString({ testOnly }), publicKey: keys.publicKey, version, ...secrets };
}
const account = accountOf('v5R1');

type Step = 'manifest' | 'pin' | 'answer' | 'bridge';
/** What happens at a step. A response stands in place of the usual one. */
let at: Partial<Record<Step, () => unknown>>;
/** What the bridge took for the app. */
// biome-ignore lint/suspicious/noExplicitAny: JSON from the wire
let heard: { from: string; said: any }[];
let toasts: string[];
/**
 * Unlike the three above it is not replaced before a test: `afterEach` empties it with `splice`
 * while closing what is left.
 */
const opened: { approval: ReturnType<typeof createApproval>; close: () => void }[] = [];

async function serve(url: string, { body }: { body: string }) {
  const step = url === manifestUrl ? 'manifest' : url.endsWith('/connect/answer') ? 'answer' : 'bridge';
  // A hook decides by what it gives: a Response replaces the usual answer, a raised error becomes
  // a failed `fetch`, and any other value, such as `true` or nothing, lets the usual answer
  // follow.
  let instead = at[step]?.();
  if (instead instanceof Promise) instead = await instead;
  if (instead instanceof Response) return instead;
  if (step === 'manifest') return Response.json(manifest);
  // The proof is really checked, so a badly signed answer fails here as it would at a service, not
  // just in the tests that look at proofs.
  if (step === 'answer') return Response.json(verifyConnectAnswer(JSON.parse(body)));
  // The sender's public key stands in the URL and is needed to decrypt. A post that a hook has
  // answered with a Response or an error never gets this far, so `heard` lacks it.
  const from = new URL(url).searchParams.get('client_id')!;
  heard.push({ from, said: JSON.parse(client.decrypt(body, from)) });
  return new Response();
}

beforeEach(async () => {
  [at, heard, toasts] = [{}, [], []];
  await loadDeviceKey();
  storagePersistence.clearAll();
  queryClient.clear();
  // The v4R2 wallet is in use and `account` comes second, so approving `account` through a link
  // also switches wallets.
  setAppState({ addresses: [accountOf('v4R2'), account], selected: 0 }, false);
  renewRootStore();
  vi.stubGlobal('fetch', serve);
});
// Approvals are closed while `fetch` is still the stub, because closing a waiting link sends a
// refusal.
afterEach(() => {
  for (const { approval } of opened.splice(0)) approval.close();
  vi.unstubAllGlobals();
});

const link = (query?: object): TonConnectAuthParams => ({
  type: 'link',
  query: { v: '2', id: client.sessionId, r: JSON.stringify(request), ...query },
});

/**
 * A `pin` hook that raises makes `authenticate` reject, as a cancelled PIN code does. The screen's
 * `close` is a bare mock: it records the call and does not close the approval.
 */
async function open(params = link(), isTestnet = false) {
  const authenticate = async () => {
    await at.pin?.();
    return { keyPair: keys, mnemonics: [] };
  };
  const close = vi.fn();
  const approval = createApproval(params, { isTestnet, authenticate, showError: (text) => toasts.push(text), close });
  opened.push({ approval, close });
  await approval.load();
  return approval;
}

const said = () => heard.map(({ said }) => said);
/**
 * One connected app gives two entries, the app itself and its list of connections. It looks at
 * `account` alone, so connections of the v4R2 wallet do not show.
 */
const stored = () => [
  ...Object.values(appsOf(account.addressString)),
  ...Object.values(connectionsOf(account.addressString)),
];
/**
 * Returns a hook rather than a Response, so each request gets a new one.
 */
const status = (code: number) => () => new Response(null, { status: code });
const raise = () => {
  throw new TypeError('Network request failed');
};

describe('a link that is approved', () => {
  // The domain that is signed is the host in lower case with its port, without path or user name,
  // and in Punycode if it is not ASCII. A URL without a scheme counts too. The last column tells
  // the versions apart: 4 messages for v4R2, 255 for v5R1.
  it.each([
    ['v4R2', false, 'https://App.test:8443/shop', 'app.test:8443', 4],
    ['v4R2', true, 'App.test', 'app.test', 4],
    ['v5R1', false, 'https://пример.рф', 'xn--e1afmkfd.xn--p1ai', 255],
    ['v5R1Testnet', true, 'https://bank.test@app.test', 'app.test', 255],
  ] as const)('proves %s (testnet: %s) to the server of %s', async (name, isTestnet, url, domain, maxMessages) => {
    const chosen = accountOf(name, isTestnet);
    at.manifest = () => Response.json({ ...manifest, url });
    const approval = await open(link(), isTestnet);
    await approval.approve(chosen);
    approval.close(true);

    // One event although `close(true)` followed: once authorized, closing refuses nothing.
    expect(said()).toEqual([{ event: 'connect', payload: expect.anything() }]);
    const { items, device } = said()[0].payload;
    expect(items[0]).toMatchObject({ address: chosen.address.toRawString(), network: isTestnet ? '-3' : '-239' });
    expect(device.features[1]).toMatchObject({ maxMessages });
    // The app must find the wallet under the key that sent the answer, so the stored session and
    // the sender have to agree.
    expect(findSession(chosen.addressString, client.sessionId)?.session.sessionKeyPair.publicKey).toBe(heard[0]!.from);

    const { proof } = items[1];
    // "other" is on the list of known payloads, so a proof with that payload fails for its
    // signature and not for being unknown.
    const check = (change?: object) =>
      verifyProof(
        { account: items[0], proof: { ...proof, ...change } },
        { domain, now: Date.now() / 1000, payloads: [payload, 'other'] },
      );
    expect(check()).toEqual({ ok: true });
    for (const change of [{ payload: 'other' }, { timestamp: proof.timestamp + 1 }]) {
      expect(check(change)).toEqual({ ok: false, reason: 'The signature is wrong' });
    }
  });

  // A cancelled PIN code ends quietly, as `connect` returns false. A service that says no raises
  // an error without a text of its own, hence the unknown one. A bridge that says no comes after
  // the connection is stored, so that case also checks that it is undone.
  it.each<[string, Step, () => unknown, string[]]>([
    ['a cancelled PIN code', 'pin', raise, []],
    ['a service that refuses', 'answer', () => Response.json({ ok: false }), [UNKNOWN]],
    ['a bridge that refuses', 'bridge', status(503), ['Connection error']],
  ])('leaves nothing behind after %s, and connects at the second try', async (_, step, fault, shown) => {
    const approval = await open();
    at[step] = fault;
    await approval.approve(account);
    // The state has to stay "initing", since `approve` does nothing in any other.
    expect([approval.state.get().type, toasts, said(), stored()]).toEqual(['initing', shown, [], []]);
    at = {};
    await approval.approve(account);
    expect([approval.state.get().type, said()]).toMatchObject(['authorized', [{ event: 'connect' }]]);
  });

  it.each([
    ['hears of it later', [], 1],
    ['never hears of it if it has ended by then', [{ event: 'disconnect' }], 0],
  ])('is answered while the connect service is down, which %s', async (_, end, times) => {
    // Before the approval starts, so that the wait for the next call to the service runs on the
    // fake clock.
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    let [isDown, accepted] = [true, 0];
    // Once the service is up the hook returns nothing, and `serve` goes on to check the answer.
    // `accepted` therefore counts the calls made after the outage.
    at.answer = () => {
      if (isDown) return status(503)();
      accepted++;
    };
    const approval = await open();
    await approval.approve(account);
    expect([approval.state.get().type, said(), toasts]).toMatchObject(['authorized', [{ event: 'connect' }], []]);
    // Takes the session away before the retry is due. The retry looks for the session first and
    // finds none, so the service is not called.
    if (end.length > 0) disconnectApp(account.addressString, manifest.url);
    isDown = false;
    // As long as the `maxDelay` of the approval's backoff.
    await vi.advanceTimersByTimeAsync(60_000);
    expect([accepted, said()]).toMatchObject([times, [{ event: 'connect' }, ...end]]);
  });

  // Up to the service's answer, closing refuses at once and `connect` then stops at its check of
  // `isClosed`. While the event is being posted the outcome is still open: if the bridge takes it
  // the connection stands, if not it is undone and the refusal goes out.
  it.each<[Step, boolean, object]>([
    ['pin', true, canceled],
    ['answer', true, canceled],
    ['bridge', false, canceled],
    ['bridge', true, { event: 'connect' }],
  ])('has one outcome when the screen closes at the step "%s" (which works: %s)', async (step, works, outcome) => {
    const approval = await open();
    at[step] = () => {
      // Cleared first, because closing may post a refusal, which would otherwise run into this
      // same hook.
      at = {};
      approval.close();
      return works || status(503)();
    };
    await approval.approve(account);
    expect(said()).toMatchObject([outcome]);
    expect(stored()).toHaveLength(outcome === canceled ? 0 : 2);
    expect(toasts).toEqual([]);
  });
});

// The switch compares the chosen wallet with the one really in use. With a hardware wallet in
// front, index 0 is selected and still not in use, so approving it counts as a switch. If the
// screen has closed meanwhile, the connection is kept and the wallet in use stays.
it.each([
  ['the other wallet', 1, {}, { selected: 1, hasSwitched: true }],
  ['the selected wallet', 0, {}, { selected: 0, hasSwitched: false }],
  ['the selected wallet below a hardware one', 0, { isLedger: true }, { selected: 0, hasSwitched: true }],
  ['the other wallet without its screen', 1, { closes: true }, { selected: 0, hasSwitched: false }],
])('connects %s, and has it in use from then on if the user is there', async (_, index, given, outcome) => {
  const { isLedger, closes }: { isLedger?: boolean; closes?: boolean } = given;
  if (isLedger) rootStore().set(ledgerAddressAtom, account.addressString);
  const approval = await open();
  at.bridge = () => {
    // Nothing may have switched before the bridge has taken the event, as the post can still fail.
    expect([currentAccounts().selected, !!getLedgerSelected()]).toEqual([0, !!isLedger]);
    if (closes) approval.close();
  };
  await approval.approve(currentAccounts().addresses[index]!);
  expect({ ...approval.state.get(), selected: currentAccounts().selected }).toMatchObject(outcome);
  expect(getLedgerSelected()).toBeUndefined();
});

// The 100 sessions are split 1, 97 and 2 among three apps. The approval adds one more, which makes
// 101, so one has to go: number 0, the oldest of the 97.
it('ends the oldest session of the largest app when a wallet has more than 100', async () => {
  const sessions = Array.from({ length: 100 }, (_, index): RemoteConnection => {
    const sessionKeyPair = new SessionCrypto().keyPair();
    // Only the session that is due to end belongs to `client`, since its farewell has to be
    // decrypted in `serve`. The others just need ids that differ.
    const clientSessionId = index === 0 ? client.sessionId : sessionKeyPair.publicKey;
    return { type: 'remote', sessionKeyPair, clientSessionId, replyItems: [] };
  });
  const keep = (site: string, connections: RemoteConnection[]) => {
    const app = { name: '', url: `https://${site}.test`, iconUrl: '', autoConnectDisabled: false, manifestUrl };
    saveAppConnection({ address: account.addressString, app, connections });
  };
  // Saved first although it is small: ending a session of the first app saved would hit number 97
  // instead of 0.
  keep('small', sessions.slice(97, 98));
  keep('large', sessions.slice(0, 97));
  keep('other', sessions.slice(98));
  const approval = await open();
  await approval.approve(account);

  const [oldest, ...rest] = sessions.map(({ sessionKeyPair }) => sessionKeyPair.publicKey);
  // `approve` does not wait for old sessions to end, so the farewell may come after it resolves.
  await vi.waitFor(() => expect(heard).toHaveLength(2));
  expect(heard[1]).toEqual({ from: oldest, said: { event: 'disconnect', id: 0, payload: {} } });
  const left = remoteSessionsIn(connectionsOf(account.addressString)).map(({ sessionKeyPair }) => sessionKeyPair);
  // The 99 others and the new one make 100 again. Both sides are sorted because the order in
  // storage does not matter here.
  expect(left.map(({ publicKey }) => publicKey).sort()).toEqual([...rest, heard[0]!.from].sort());
});

// One session is far below 100, so it is the app's URL and not the count that ends it. The
// injected connection has no session on the bridge and stays.
it("ends a session in the card service's name, and leaves its pages connected", async () => {
  const session = { sessionKeyPair: new SessionCrypto().keyPair(), clientSessionId: client.sessionId };
  saveAppConnection({
    address: account.addressString,
    app: { name: '', url: settings.NUVELA_URL, iconUrl: '', autoConnectDisabled: false, manifestUrl },
    connections: [
      { type: 'remote', ...session, replyItems: [] },
      { type: 'injected', replyItems: [] },
    ],
  });
  await endOldSessions(account.addressString);
  expect(heard).toEqual([
    { from: session.sessionKeyPair.publicKey, said: { event: 'disconnect', id: 0, payload: {} } },
  ]);
  expect(stored()).toMatchObject([{ url: settings.NUVELA_URL }, [{ type: 'injected' }]]);
});

describe('a link that is read and closed', () => {
  // `asking` changes the request inside the link, `giving` the manifest that the host returns.
  const asking = (change: object) => ({ r: JSON.stringify({ ...request, ...change }) });
  const giving = (change: object) => () => Response.json({ ...manifest, ...change });
  const notFound = [refusal(2, 'App manifest not found')];
  const unfit = [refusal(3, 'App manifest content error')];
  const malformed = [refusal(1, 'Invalid request')];
  const elsewhere = [refusal(1, 'Invalid network')];

  // The fourth column is what the user is left with, the fifth what the app hears, and the two can
  // differ: a host that is down shows as a connection failure but is refused as a missing
  // manifest. With a short client id there is nobody to answer, so nothing is sent.
  it.each<[string, object, (() => unknown) | undefined, string, object[]]>([
    ['a request encoded twice', { r: encodeURIComponent(JSON.stringify(request)) }, undefined, 'initing', [canceled]],
    ['a manifest on a bare host', asking({ manifestUrl: 'http://router/m' }), undefined, 'invalid-manifest', notFound],
    ['a manifest in a file', asking({ manifestUrl: 'file://a.b/m' }), undefined, 'invalid-manifest', notFound],
    ['a missing manifest', {}, status(404), 'invalid-manifest', notFound],
    ['an empty answer', {}, status(204), 'invalid-manifest', unfit],
    ['a wrong shape', {}, giving({ privacyPolicyUrl: null }), 'invalid-manifest', unfit],
    ['a manifest that would fill the device', {}, giving({ iconUrl: 'a'.repeat(1e6) }), 'invalid-manifest', unfit],
    ['an app on a bare host', {}, giving({ url: 'https://router/a.b' }), 'invalid-manifest', unfit],
    ['an app that is no web site', {}, giving({ url: 'tg://app.test' }), 'invalid-manifest', unfit],
    ["the card service's name", {}, giving({ url: settings.NUVELA_URL }), 'invalid-manifest', unfit],
    ['a host that is down', {}, raise, 'connection', notFound],
    ['an old version', { v: '1' }, undefined, 'invalidRequest', malformed],
    ['a short client id', { id: 'abcd' }, undefined, 'invalidRequest', []],
    ['no items', asking({ items: [] }), undefined, 'invalidRequest', malformed],
    ['a request that is no JSON', { r: '%' }, undefined, 'invalidRequest', malformed],
    ['an unknown item', asking({ items: [...request.items, { name: 'new' }] }), undefined, 'invalidRequest', malformed],
    ['its own network', asking({ items: [{ name: 'ton_addr', network: '-239' }] }), undefined, 'initing', [canceled]],
    [
      'the other network',
      asking({ items: [{ name: 'ton_addr', network: '-3' }] }),
      undefined,
      'wrongNetwork',
      elsewhere,
    ],
  ])('with %s', async (_, query, manifestHost, type, answers) => {
    at.manifest = manifestHost;
    const approval = await open(link(query));
    approval.close(true);
    // The second closing must add no answer.
    approval.close();
    const state = approval.state.get();
    // Shortens a reason to its last part, so "products.tonConnect.errors.connection" reads
    // "connection" in the table.
    const outcome = state.type === 'failed' ? state.reason.split('.').at(-1) : state.type;
    expect([outcome, said(), toasts]).toEqual([type, answers, []]);
  });
});

// Requests compete by site. A newer link of the same site closes the waiting one, which hears
// "canceled" unless the newer link has the same client: that client is to get one answer, and the
// newer request will give it. Another site's link leaves the first alone.
it.each<[string, object, boolean, object[]]>([
  ['of its site', { id: new SessionCrypto().sessionId }, true, [canceled]],
  ['of its site with the same client, which waits for the new answer', {}, true, []],
  [
    'of another site',
    { r: JSON.stringify({ ...request, manifestUrl: 'https://other.test/manifest.json' }) },
    false,
    // There is no such site.
    [refusal(2, 'App manifest not found')],
  ],
])('a waiting request gives way to a link %s (%s)', async (_, query, isClosed, answers) => {
  await open();
  await open(link(query));
  expect(opened.map(({ close }) => vi.mocked(close).mock.calls.length)).toEqual([isClosed ? 1 : 0, 0]);
  expect(said()).toEqual(answers);
});

// The first request loses its place while its manifest is still awaited. When that fails at last,
// a refusal would reach the client that the second request is about to answer, so it has to stay
// silent.
it('a request that is read too late ends no newer one of the same client', async () => {
  const slow = Promise.withResolvers<Response>();
  at.manifest = () => slow.promise;
  const first = open();
  at = {};
  const approval = await open();
  slow.reject(new Error('Timed out'));
  await first;
  expect([approval.state.get().type, said()]).toEqual(['initing', []]);
});

// The same link is opened again in the middle of an approval. The first request runs on to its end
// and then leaves. Whichever of the two comes last to an end without a connection sends the
// refusal, so the client hears one answer in each row.
it.each<[Step, boolean, isCanceled: boolean]>([
  ['pin', true, false],
  ['answer', true, true],
  ['answer', false, false],
  ['answer', false, true],
  ['bridge', true, true],
  ['bridge', false, true],
])(
  'a request outlives the same link from "%s" to its end (good: %s), and its site hears one answer (second canceled: %s)',
  async (step, works, isCanceled) => {
    const approval = await open();
    at[step] = async () => {
      at = {};
      const second = await open();
      if (isCanceled) second.close(true);
      // The service has to say no outright. A 503 would count as a service that is down, and the
      // approval would go through without it.
      return works || (step === 'answer' ? Response.json({ ok: false }) : status(503)());
    };
    // The wallet in use, so nothing switches. After a switch the authorized screen stays until its
    // own button is pressed, and the first `close` below would not be called.
    await approval.approve(accountOf('v4R2'));
    expect(approval.state.get().type).toBe(works ? 'authorized' : 'initing');
    expect(opened.map(({ close }) => vi.mocked(close).mock.calls.length > 0)).toEqual([true, false]);
    opened[1]!.approval.close(true);
    expect(said()).toMatchObject([works ? { event: 'connect' } : canceled]);
  },
);

it('an answer whose receipt is lost shares its key with the next one, and takes back no later connection', async () => {
  const keyNow = () => findSession(account.addressString, client.sessionId)?.session.sessionKeyPair.publicKey;
  const keys: unknown[] = [];
  const receipt = Promise.withResolvers<Response>();
  // `push` returns the new length, so the first post fails at once and the second hangs on
  // `receipt`. The key is read during the post, which works because the connection is stored
  // before it is sent.
  at.bridge = () => (keys.push(keyNow()) === 1 ? status(503)() : receipt.promise);
  const first = await open();
  await first.approve(account);
  const approving = first.approve(account);
  await vi.waitFor(() => expect(keys).toHaveLength(2));
  at = {};
  // Approved in full while the first request still waits for its receipt. It finds the session
  // that the first has stored and takes over its key.
  await (await open()).approve(account);
  // The first post now fails and is undone, which must not remove the connection made since.
  receipt.resolve(status(503)());
  await approving;
  expect([...keys, keyNow()]).toEqual(Array(3).fill(heard[0]!.from));
});

// The failed second try has to bring the former connection back. If it removed it, the third
// approval would find no session and make a new key.
it('a site that is connected knows its wallet by one key, and hears of no later refusal', async () => {
  const connect = async (wallet: WalletAccount) => (await open()).approve(wallet);
  await connect(account);
  at.bridge = status(503);
  await connect(account);
  at = {};
  await connect(account);
  // Cancelled while the client is connected: a refusal would tell a connected app that it is not.
  // The five events below leave no room for one.
  (await open()).close(true);
  await connect(accountOf('v4R2'));
  disconnectApp(account.addressString, manifest.url);
  await vi.waitFor(() => expect(said().at(-1)).toMatchObject({ event: 'disconnect' }));
  await connect(account);

  const [first, again, other, end, anew] = heard.map(({ from }) => from);
  expect(said().map(({ event }) => event)).toEqual(['connect', 'connect', 'connect', 'disconnect', 'connect']);
  expect([again, end]).toEqual([first, first]);
  // Three keys: one for each of the two wallets, and a new one for `account` after its session was
  // ended.
  expect(new Set([first, other, anew]).size).toBe(3);
});

// Built without `open`, which waits for `load`. Here the closing comes while the state is still
// "loading", so the refusal has to wait until the link is read and the client known.
it('tells the app of a link that is closed while it is read', async () => {
  const authenticate = async () => ({ keyPair: keys, mnemonics: [] });
  const screen = { isTestnet: false, authenticate, showError: (text: string) => toasts.push(text), close: vi.fn() };
  const approval = createApproval(link(), screen);
  const loading = approval.load();
  approval.close(true);
  await loading;
  expect(said()).toEqual([canceled]);
});

describe("a page's request", () => {
  async function openForPage(...names: string[]) {
    const outcomes: TonConnectAuthResult[] = [];
    const items = names.map((name) => ({ name, payload }));
    const callback = (outcome: TonConnectAuthResult) => void outcomes.push(outcome);
    // Any request over the network would fail, which shows that a page is served without one.
    at = { manifest: raise, answer: raise, bridge: raise };
    const approval = await open({
      type: 'callback',
      protocolVersion: 2,
      request: { manifestUrl, items },
      manifest,
      callback,
    });
    return { approval, outcomes };
  }

  it('is not called connected while its connection cannot be stored', async () => {
    const callback = vi.fn();
    // Raises at the first call and returns nothing afterwards. The connection is stored before the
    // page is told, so the failed try leaves the callback uncalled and free for the second.
    const store = vi.fn().mockImplementationOnce(raise);
    const approval = await open({ type: 'callback', protocolVersion: 2, request, manifest, store, callback });
    await approval.approve(account);
    expect([approval.state.get().type, toasts, callback.mock.calls]).toEqual(['initing', [UNKNOWN], []]);
    await approval.approve(account);
    expect([approval.state.get().type, callback.mock.calls]).toMatchObject(['authorized', [[{ ok: true }]]]);
  });

  it('gets its items in order, once, with nothing fetched or stored', async () => {
    const { approval, outcomes } = await openForPage('solana_proof', 'ton_addr');
    await approval.approve(account);
    approval.close(true);
    expect(outcomes).toMatchObject([{ ok: true, replyItems: [{ name: 'solana_proof' }, { name: 'ton_addr' }] }]);
    expect(stored()).toEqual([]);

    // The type is forced because the outcome is a union whose reply items have no proof in common.
    const [{ proof }] = (outcomes[0] as never as { replyItems: [{ proof: { timestamp: number } }] }).replyItems;
    const check = (change?: object) =>
      verifySolanaProof(
        { address: base58.encode(keys.publicKey), proof: { ...proof, ...change } },
        { domain: 'app.test', now: Date.now() / 1000, payloads: [payload] },
      );
    expect(check()).toEqual({ ok: true });
    expect(check({ timestamp: proof.timestamp + 1 })).toEqual({ ok: false, reason: 'The signature is wrong' });
  });

  // The builder raises at "seed", after "ton_addr" was already made, and the page hears nothing
  // yet. Its one outcome comes from the first `close`, with the event only for "Cancel"; the
  // second changes nothing.
  it.each([
    [true, { ok: false, event: canceled }],
    [false, { ok: false }],
  ])('gets no part of a list with an unknown item, and one refusal (by "Cancel": %s)', async (isCanceled, outcome) => {
    const { approval, outcomes } = await openForPage('ton_addr', 'seed');
    await approval.approve(account);
    approval.close(isCanceled);
    approval.close();
    expect(outcomes).toEqual([outcome]);
  });
});
