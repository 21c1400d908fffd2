/*
 * Drives the page bridge from both ends: the bridge's own script runs in a VM context as in a web
 * page, and the test plays the user on the screens that open. A page's call goes through
 * postMessage to bridge.onMessage, and the reply comes back as a script, run in the page's
 * context, that settles the call. Screens are just their parameters in a queue, so a test takes
 * the next one and calls its callbacks. Hosts within a test share the stored connections, but each
 * has its own bridge.
 */
import { createContext, runInContext } from 'node:vm';
import { beforeEach, expect, test, vi } from 'vitest';
import { storagePersistence } from '@/core/stores/storage';
import type { LedgerClient } from '@/ledger/LedgerClient.types';
import { queryClient } from '@/sync/cache/queryClient';
import { maySpeakFor } from '@/sync/tonconnect/appManifest';
import { appsOf, removeInjectedConnection } from '@/sync/tonconnect/connectedApps';
import { updateApps } from '@/sync/tonconnect/stores';
import { connectApp, freshDevice, mine, other, replyItems, stranger } from '@/testing/connectRig';
import { beginCell } from '@/ton/cell/Builder';
import { commentBody } from '@/ton/comment';
import { jettonTransferBody } from '@/ton/contracts/jettonTransfer';
import { WalletVersions } from '@/ton/wallets/versions';
import { ConnectEventError } from '@/tonconnect/protocol';
import { tonConnectDeviceInfo } from '../data/deviceInfo';
import { validateLedgerJettonTransfer } from './ledgerTransfer';
import { createPageBridge } from './pageBridge';

const SHOP = 'https://shop.example';
const manifest = { name: 'Shop', url: SHOP, iconUrl: `${SHOP}/icon.png` };
const connectRequest = { manifestUrl: `${SHOP}/manifest.json`, items: [{ name: 'ton_addr' }] };
const device = tonConnectDeviceInfo(WalletVersions.v4R2);
/**
 * Plays the whole signed message, whose base64 a page should get as its result.
 */
const external = commentBody('whole message');
const message = { address: `${stranger}`, amount: '5' };

/**
 * The parameters travel as JSON text inside an array. The id goes out as the number 7 and comes
 * back as the string '7'.
 */
const transfer = (params: object, id: unknown = 7) => ({
  method: 'sendTransaction',
  params: [JSON.stringify(params)],
  id,
});
const payment = transfer({ messages: [message] });
const signing = { method: 'signData', params: ['{"type":"text","text":"Hello"}'], id: '7' };
const error = (code: number, message: string, id = '7') => ({ id, error: { code, message } });
/**
 * Connect events carry a number as their id, unlike the answers to send above.
 */
const connectError = (code: number, message: string, id = 0) => ({
  event: 'connect_error',
  payload: { code, message },
  id,
});

beforeEach(async () => {
  // Nothing that one test has cached may answer in the next.
  queryClient.clear();
  // Addresses other than the manifest's yield an empty object, from which no app can be read.
  await freshDevice((url) => Response.json(url === connectRequest.manifestUrl ? manifest : {}));
});

/** A screen with the real bridge, whose pages run the real script. */
function openHost({ isLedger = false, followsPage = false } = {}) {
  // The limit of 4 messages is what a later test exceeds with 5.
  const bridge = createPageBridge({ address: mine, isTestnet: false, maxMessages: 4, isLedger, device });
  // biome-ignore lint/suspicious/noExplicitAny: the parameters of five routes
  const screens: any[] = [];
  // All five routes fill one queue, so screens come out in the order in which they opened,
  // whatever their kind.
  const open = (params: object) => void screens.push(params);
  const host = {
    navigation: {
      navigateConnectAuth: open,
      navigateTransfer: open,
      navigateTonConnectSign: open,
      navigateLedgerSignTransfer: open,
      navigateSolanaTransfer: open,
    },
    ledger: { tonTransport: {} as LedgerClient | undefined, onShowLedgerConnectionError: vi.fn() },
    showError: vi.fn(),
    // A test swaps this function on the host to take away the right to ask.
    mayAsk: () => true,
  };

  // Each load is a new page with its own globals and listeners, while the bridge and the host stay
  // the same.
  function load(address = `${SHOP}/basket?item=1`) {
    const events = new EventTarget();
    const replies: string[] = [];
    // push returns the new length, which is at least 1, so the script runs each time after it has
    // been noted. The scope is declared further down, but exists before the first reply.
    const reply = (script: string) => replies.push(script) && runInContext(script, scope);
    // The origin comes from the page's address, while the screen's own url stays SHOP. A page
    // loaded from elsewhere thus differs from its screen, which matters when followsPage is false.
    const postMessage = (text: string) =>
      bridge.onMessage({ text, address, origin: new URL(address).origin, reply }, { url: SHOP, followsPage }, host);
    const scope = createContext({
      btoa,
      MessageEvent,
      ReactNativeWebView: { postMessage },
      addEventListener: events.addEventListener.bind(events),
      dispatchEvent: events.dispatchEvent.bind(events),
    });
    // A bare VM context has no window, so the global object gets that name before the bridge's
    // script runs.
    runInContext(`window = globalThis; ${bridge.script}`, scope);
    return { ...scope.quillon.tonconnect, invoke: scope.invokeRnFunc, postMessage, replies };
  }
  // A screen may open only after asynchronous work, such as the fetch of a manifest. This looks
  // every millisecond until the queue yields one, and removes it.
  const nextScreen = () => vi.waitUntil(() => screens.shift(), { interval: 1 });
  return { bridge, host, screens, load, nextScreen };
}

test('a page connects, is restored by a later one, sends, signs and disconnects', async () => {
  const { load, nextScreen, bridge } = openHost();
  const page = load();
  expect(page).toMatchObject({ deviceInfo: device, protocolVersion: 2, isWalletBrowser: true });
  // Nothing is stored yet, so restoring and sending both end with code 100, and no screen opens
  // for either.
  expect(await page.restoreConnection()).toEqual(connectError(100, 'Unknown app'));
  expect(await page.send(payment)).toEqual(error(100, 'Unknown app'));

  const connecting = page.connect(2, connectRequest);
  const approval = await nextScreen();
  expect(approval).toMatchObject({ type: 'callback', manifest });
  // The saving happens in store; the callback only reports. Calling them in this order lets the
  // page hear of a connection that already exists.
  approval.store(replyItems);
  approval.callback({ ok: true, replyItems });
  const event = { event: 'connect', payload: { items: replyItems, device } };
  // The event has the id 7, like the payment sent before it, while the fresh page below gets 0.
  expect(await connecting).toEqual({ ...event, id: 7 });
  expect(bridge.isConnected()).toBe(true);
  // This host has a bridge of its own, so the answer can come only from what was stored.
  expect(await openHost().load().restoreConnection()).toEqual({ ...event, id: 0 });

  // Each answer has its own request's id, in whichever order the screens end.
  const sending = page.send(transfer({ messages: [{ ...message, extra_currency: { 100: '9' } }] }, 8));
  const signed = page.send({ ...signing, id: 'nine' });
  // Both requests are open together, and the sign screen is answered first although it opened
  // second.
  const [confirmation, signScreen] = [await nextScreen(), await nextScreen()];
  // The page writes the amount as the string '9', and the order holds it as the bigint 9n.
  expect(confirmation).toMatchObject({ back: 1, order: { messages: [{ extraCurrency: { 100: 9n } }] } });
  signScreen.callback({ id: signScreen.data.request.id, result: 'signed' });
  // onSigned pairs the whole message with its body. The callback then gets an equal body in a new
  // cell, so the message must be found by content, and its base64 is the result, not the body's.
  confirmation.onSigned(external, commentBody('body'));
  confirmation.callback(true, commentBody('body'));
  expect([await sending, await signed]).toEqual([
    { id: '8', result: external.toBase64() },
    { id: 'nine', result: 'signed' },
  ]);

  // A remote session of the same app joins in: the page's disconnect has to end it too, and to
  // tell it so.
  const remote = connectApp();
  expect(await page.send({ method: 'disconnect', id: 10 })).toEqual({ id: '10', result: {} });
  expect(await remote.takeHeard()).toEqual([{ event: 'disconnect', id: 8, payload: {} }]);
  expect([appsOf(`${mine}`), bridge.isConnected()]).toEqual([{}, false]);
});

// First where the page is, then the url in its manifest: with and without www, parent and
// subdomain in both directions, a url with a path, and one without a scheme.
test.each([
  ['https://www.shop.example', 'https://shop.example'],
  ['https://shop.example', 'https://app.shop.example'],
  ['https://app.shop.example', 'https://shop.example'],
  ['https://shop.example', 'https://shop.example/app'],
  ['https://shop.example', 'shop.example'],
])('a page on %s that has connected %s is known again, asks and disconnects', async (origin, url) => {
  await freshDevice(() => Response.json({ ...manifest, url }));
  const { load, nextScreen } = openHost({ followsPage: true });
  // Another page's proof for the same app.
  connectApp({ url });
  const connecting = load(`${origin}/basket`).connect(2, connectRequest);
  const approval = await nextScreen();
  // The changed public key tells this page's proof from the one that connectApp has stored for the
  // same app.
  const own = [{ ...replyItems[0]!, publicKey: 'own' }];
  approval.store(own);
  approval.callback({ ok: true, replyItems: own });
  expect(await connecting).toMatchObject({ event: 'connect' });

  // A new page with another path and query: the connection belongs to the site, not to the exact
  // address.
  const page = load(`${origin}/orders?page=2`);
  expect(await page.restoreConnection()).toMatchObject({ event: 'connect', payload: { items: own } });
  const sending = page.send(payment);
  const { order, callback } = await nextScreen();
  expect(order.app).toMatchObject({ url });
  // onSigned wasn't called, so no whole message is known, and the signed cell itself becomes the
  // result.
  callback(true, external);
  expect(await sending).toEqual({ id: '7', result: external.toBase64() });

  const foreign = load('https://evil.test/');
  // The app is still stored at this point, but a page on another site doesn't learn of it.
  expect(await foreign.restoreConnection()).toEqual(connectError(100, 'Unknown app'));
  await foreign.disconnect();
  await page.disconnect();
  expect(appsOf(`${mine}`)).toEqual({});
});

test('why a page is not connected', async () => {
  const { load, host, screens, nextScreen } = openHost({ followsPage: true });
  const page = load();
  // The check of the version raises before the manifest is fetched, and its text goes to the page
  // as it is.
  expect(await page.connect(1, connectRequest)).toEqual(
    connectError(0, 'Protocol version 1 is not supported by the wallet app'),
  );
  expect(await page.connect(2, { ...connectRequest, items: [] })).toEqual(connectError(0, 'Wrong request data'));
  // The shop's main address answers with an empty object, so there is no manifest to judge.
  expect(await page.connect(2, { ...connectRequest, manifestUrl: SHOP })).toEqual(connectError(0, 'Unknown app'));
  // The manifest is the same as before, but here the page's site isn't the shop's.
  expect(await load('https://evil.test/').connect(2, connectRequest)).toEqual(
    connectError(3, 'App manifest content error'),
  );
  // The host's wallet isn't on a test network, so a request that names network '-3' asks for
  // another one.
  const elsewhere = { ...connectRequest, items: [{ name: 'ton_addr', network: '-3' }] };
  expect(await page.connect(2, elsewhere)).toEqual(connectError(1, 'Invalid network'));
  expect(screens).toEqual([]);
  const unfit = 'This app failed to connect to your wallet. Please contact their support team.';
  expect(host.showError.mock.calls.flat()).toEqual([unfit, unfit, unfit, unfit, 'Wrong network']);
  // Without the right to ask, the page hears the same refusal, but the count of notices stays at
  // five.
  host.mayAsk = () => false;
  expect(await page.connect(2, elsewhere)).toEqual(connectError(1, 'Invalid network'));
  expect(host.showError).toHaveBeenCalledTimes(5);
  host.mayAsk = () => true;

  // Without an event the page gets the standard denial; an event from the screen reaches it with
  // its own text.
  for (const event of [undefined, new ConnectEventError(300, 'Canceled by the user')]) {
    const connecting = page.connect(2, connectRequest);
    (await nextScreen()).callback({ ok: false, event });
    expect(await connecting).toEqual(connectError(300, event?.payload.message ?? 'User denied the connection'));
  }

  const unstored = page.connect(2, connectRequest);
  const approval = await nextScreen();
  // The storage fails just for the one call of store. It works again before the screen reports, so
  // 'Full' can reach the page only if the error was kept.
  const full = vi.spyOn(storagePersistence, 'set').mockImplementation(() => {
    throw new Error('Full');
  });
  expect(() => approval.store(replyItems)).toThrow('Full');
  full.mockRestore();
  approval.callback({ ok: false });
  expect(await unstored).toEqual(connectError(0, 'Full'));
  expect(appsOf(`${mine}`)).toEqual({});

  connectApp();
  expect(await load('https://evil.test/').restoreConnection()).toEqual(connectError(100, 'Unknown app'));
  // The remote session is left, so the app is still known, and the page gets a different text from
  // that for an unknown app.
  removeInjectedConnection(`${mine}`, SHOP);
  expect(await page.restoreConnection()).toEqual(connectError(100, 'No injected connection'));
  connectApp();
  // The app and its connections stay stored, yet the page is answered as if it had never
  // connected.
  updateApps(`${mine}`, (apps) =>
    Object.fromEntries(Object.entries(apps).map(([key, app]) => [key, { ...app, autoConnectDisabled: true }])),
  );
  expect(await page.restoreConnection()).toEqual(connectError(100, 'Unknown app'));
});

test("a lost connection isn't called the app's fault", async () => {
  // fetch raises a TypeError when there is no network. The page gets its text, and the user reads
  // of a connection error instead of an app to complain about.
  await freshDevice(() => {
    throw new TypeError('Network request failed');
  });
  const { load, host } = openHost({ followsPage: true });
  expect(await load().connect(2, connectRequest)).toEqual(connectError(0, 'Network request failed'));
  expect(host.showError.mock.calls).toEqual([['Connection error']]);
});

test.each([
  ['shop.example', 'shop.example', true],
  ['www.shop.example', 'shop.example', true],
  ['shop.example', 'www.shop.example', true],
  ['www.shop.example', 'pay.shop.example', true],
  ['user.shop.example', 'shop.example', false],
  ['shop.example', 'myshop.example', false],
  ['shop.example:8443', 'shop.example', false],
  ['www.example', 'shop.example', false],
  ['', '', false],
])('whoever has %s also has %s: %s', (host, other, has) => {
  expect(maySpeakFor(host, other)).toBe(has);
});

test('a bad call ends without a screen, and what is no call changes nothing', async () => {
  connectApp();
  const { load, screens, host } = openHost();
  const page = load();
  // Broken JSON, null and an unknown type in turn: a page can post any text, and none of it may
  // raise or open a screen.
  for (const text of ['{', 'null', '{"type":"other"}']) page.postMessage(text);
  const foreign = load('https://evil.test/');
  // This host doesn't follow its page, so a call from another site gets no reply, as the last line
  // checks.
  foreign.send(payment);

  // Plain objects inherit a constructor, so a lookup of the method by name alone would find one.
  expect(await page.send({ method: 'constructor', id: 7 })).toEqual(error(1, 'Method is not supported'));
  // A call without a request still needs an answer, or its promise would hang; its id is then
  // empty.
  expect(await page.send()).toEqual(error(1, 'Method is not supported', ''));
  expect(await page.send({ ...payment, params: null })).toEqual(error(1, 'Bad request'));
  // Five messages are one more than the bridge was created for.
  expect(await page.send(transfer({ messages: Array(5).fill(message) }))).toEqual(error(1, 'Bad request'));
  expect(await page.send(transfer({ messages: [message], from: `${other}` }))).toEqual(
    error(1, 'Invalid from address'),
  );
  // The same trap for the functions behind the script: an inherited name must reject like an
  // unknown one.
  await expect(new Promise((yes, no) => page.invoke('constructor', [], yes, no))).rejects.toThrow('Unknown function');

  host.mayAsk = () => false;
  // The request itself is valid, so this is the denial that comes after the manifest has been
  // read, not a fault of the app.
  expect(await page.connect(2, connectRequest)).toEqual(connectError(300, 'User denied the connection', 7));
  for (const call of [page.send(payment), page.send(signing), page.sendSolanaTransaction('AA==')]) {
    expect(await call).toEqual(error(300, 'User rejected'));
  }
  // The refused calls opened no screen, and the page from the other site heard nothing at all.
  expect([screens, foreign.replies]).toEqual([[], []]);
});

test("the wallet's own disconnect reaches the page's listeners", async () => {
  connectApp();
  const { load, bridge } = openHost();
  const page = load();
  const listener = vi.fn();
  page.listen(listener);
  await page.restoreConnection();
  // The wallet ends the connection here, not the page. Nothing is awaited before the check, so the
  // listener must have heard by the time this returns.
  bridge.disconnect();
  expect(listener.mock.calls).toEqual([[{ event: 'disconnect', id: 0, payload: {} }]]);
  expect(appsOf(`${mine}`)).toEqual({});
});

test('Solana calls need no connection', async () => {
  const { load, screens } = openHost();
  const page = load();
  // connectApp wasn't called, so no app is stored for this page. The third call passes a number
  // where text belongs.
  const calls = [
    page.sendSolanaTransaction('AQ=='),
    page.sendSolanaVersionedTransaction('Ag=='),
    page.sendSolanaTransaction(1),
  ];
  // Three calls make two screens: the one with the number is refused without asking the user.
  expect(screens).toMatchObject([
    { type: 'message', message: 'AQ==' },
    { type: 'versioned-transaction', transaction: 'Ag==' },
  ]);
  screens[0].callback(true, 'signature');
  screens[1].callback(false, null);
  // These calls bring no id of their own, so their answers carry '0'.
  const rejected = error(300, 'User rejected', '0');
  expect(await Promise.all(calls)).toEqual([{ id: '0', result: 'signature' }, rejected, rejected]);
});

test('a page can neither bury the wallet under questions nor ask in a loop', async () => {
  // Only the performance clock is faked. It stands still until the test moves it, while promises
  // go on as usual.
  vi.useFakeTimers({ toFake: ['performance'] });
  const { load, screens } = openHost();
  const page = load();
  const ask = (times: number) => Promise.all(Array.from({ length: times }, () => page.sendSolanaTransaction('AQ==')));
  // Declines all the open screens and returns how many there were, which is the number of
  // questions the user has seen.
  const decline = () => screens.splice(0).map(({ callback }) => callback(false, null)).length;

  const flood = ask(20);
  // Of twenty calls at once, five become screens. The other fifteen must be answered without one,
  // or the wait for the whole flood would never end.
  expect(decline()).toBe(5);
  await flood;
  const shown: number[] = [];
  for (let turn = 0; turn < 5; turn++) {
    const asked = ask(1);
    shown.push(decline());
    await asked;
  }
  // Here each question is declined before the next is asked, so there is never more than one open.
  // After two more even that stops, as no time has passed.
  expect(shown).toEqual([1, 1, 0, 0, 0]);

  // A second later the page may ask again.
  vi.advanceTimersByTime(1000);
  ask(1);
  expect(decline()).toBe(1);
  vi.useRealTimers();
});

test("a hardware wallet's page gets one plain message signed, and nothing else", async () => {
  connectApp();
  const { load, host, screens, nextScreen } = openHost({ isLedger: true });
  const page = load();
  // Connecting, signing data and Solana calls are each turned down with their own code, 400, 1 and
  // 300, and none opens a screen.
  expect(await page.connect(2, connectRequest)).toMatchObject({ payload: { code: 400 } });
  expect(await page.send(signing)).toEqual(error(1, 'Method is not supported'));
  expect(await page.sendSolanaTransaction('AQ==')).toEqual(error(300, 'User rejected'));
  // The count and the address are checked first and have their own texts. A broken payload or
  // amount comes out as 'Bad request', while expiry, network and sender keep the words of the
  // common checks.
  const refusals: [params: object, text: string][] = [
    [{ messages: [message, message] }, 'Invalid messages count'],
    [{ messages: [{ ...message, address: 'nobody' }] }, 'Invalid address'],
    [{ messages: [{ ...message, payload: 'AAAA' }] }, 'Bad request'],
    [{ messages: [{ ...message, amount: '-1' }] }, 'Bad request'],
    [{ messages: [{ ...message, extra_currency: { 100: '1' } }] }, 'Bad request'],
    [{ messages: [message], valid_until: 1 }, 'Request expired'],
    [{ messages: [message], network: '-3' }, 'Invalid network'],
    [{ messages: [message], from: `${other}` }, 'Invalid from address'],
  ];
  for (const [params, text] of refusals) expect(await page.send(transfer(params))).toEqual(error(1, text));
  expect(screens).toEqual([]);

  const target = stranger.toRawString();
  const validUntil = Math.floor(Date.now() / 1000) + 60;
  const messages = [{ address: target, amount: '5', payload: external.toBase64() }];
  const sending = page.send(transfer({ messages, valid_until: validUntil }));
  const { order, onSigned, callback } = await nextScreen();
  // A comment isn't a jetton transfer, so the simple order is used, which carries the message
  // whole.
  const payload = { type: 'unsafe', message: external };
  expect(order).toMatchObject({ type: 'ledger', target, amount: 5n, payload, validUntil, app: { url: SHOP } });
  onSigned(external, commentBody('body'));
  callback(true, commentBody('body'));
  // On this road the result sits one level deeper than in the answers to other wallets.
  expect(await sending).toEqual({ id: '7', result: { result: external.toBase64() } });

  // The same payment as elsewhere, but with the device gone: the page gets code 100, and the user
  // is shown once that the Ledger isn't connected.
  host.ledger.tonTransport = undefined;
  expect(await page.send(payment)).toEqual(error(100, 'Ledger not connected'));
  expect(host.ledger.onShowLedgerConnectionError).toHaveBeenCalledOnce();
});

const jettons = { queryId: 1n, amount: 2n, destination: stranger, responseDestination: mine, customPayload: null };
const whole = { ...jettons, forwardTonAmount: 3n, forwardPayload: external };
/**
 * Builds the body by hand as far as the address for the rest, so that the cases below can end it
 * at places of their own choosing.
 */
const head = () =>
  beginCell().storeUint(0x0f8a7ea5, 32).storeUint(1, 64).storeCoins(2n).storeAddress(stranger).storeAddress(mine);
/**
 * The bit says that there is no custom payload, and 3n is the amount to forward.
 */
const fields = () => head().storeBit(false).storeCoins(3n);
/**
 * The expected order has the forwarded 3n under forwardAmount, where the body's reader calls it
 * forwardTonAmount.
 */
const shown = { type: 'jetton-transfer', ...jettons, forwardAmount: 3n, knownJetton: null };

// The payload may sit in a reference or, after a false bit, in the remaining bits: 9 in 8 bits
// then becomes a cell of its own. A body that stops right after the amount is still accepted,
// without a payload. One that stops before it gives null, as do a missing address for the rest,
// another operation and no body.
test.each([
  ['a payload in a reference', jettonTransferBody(whole), { ...shown, forwardPayload: external }],
  [
    'a payload in the rest',
    fields().storeBit(false).storeUint(9, 8).endCell(),
    { ...shown, forwardPayload: beginCell().storeUint(9, 8).endCell() },
  ],
  ['an end after the amount', fields().endCell(), { ...shown, forwardPayload: null }],
  ['an early end', head().endCell(), null],
  ['no address for the rest', jettonTransferBody({ ...whole, responseDestination: null }), null],
  ['another operation', jettonTransferBody(whole, 1), null],
  ['no body', null, null],
])('a jetton transfer for the device, with %s', (_name, payload, expected) => {
  const order = validateLedgerJettonTransfer({
    target: `${other}`,
    amount: 5n,
    amountAll: false,
    payload,
    stateInit: null,
  });
  // When the function returns null, there is no payload to read, and the fallback makes that equal
  // to the null in the table.
  expect(order?.payload ?? null).toEqual(expected);
});
