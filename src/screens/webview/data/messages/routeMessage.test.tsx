/*
 * Runs the scripts that a page is given in a `node:vm` context and sends what they post through
 * the real `routeMessage`, so both ends of a call are tested together. The app's answers are
 * scripts run in the same context. What the stubbed host is told and what a page's callback `cb`
 * gets both land in the shared `effects`, in order. `ask` and `post` start some work, let the
 * timers run out, then return and empty that list, so a test compares just what its own step
 * brought about. `device` holds the state behind some of the mocked modules.
 */
import { createContext, runInContext } from 'node:vm';
import { Linking } from 'react-native';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { settings } from '@/core/settings';
import type { PageApi } from '@/navigation/params/webview';
import { supportChat } from '@/platform/outside/supportChat';
import { markedScript, readGreeting } from '@/platform/pageView/documentMarks';
import { Address } from '@/ton/address';
import type { EngineAnswer } from '../../engine/InjectEngine';
import { createHostState, settlingTime } from '../hostState';
import { checkLocalStorageScript } from '../interfaces/checkLocalStorageScript';
import { pageScripts } from '../interfaces/pageScripts';
import { createInjectSource, quillonBridgeSource } from '../interfaces/requestInterfaces';
import { WalletService } from '../WalletService';
import type { PageHost } from './pageHost';
import { DAppWebViewAPIMethod } from './processWebViewMessage';
import { extractWebViewQueryAPIParams, followQuery } from './queryApi';
import { type PageChannels, routeMessage } from './routeMessage';

/**
 * `vi.mock` factories are lifted above the imports, so state that they share with the tests has to
 * come from `vi.hoisted`. An undefined `lastAuth` means that nobody has authenticated yet.
 */
const device = vi.hoisted(() => ({ lastAuth: undefined as number | undefined, power: vi.fn(), sheet: vi.fn() }));
vi.mock('@/security/lock/lock', () => ({
  getLastAuthTimestamp: () => device.lastAuth,
  // Tied to the same field: as long as `lastAuth` is undefined, the last authentication counts as
  // timed out and `authenticate` has to ask the user.
  isAuthTimedOut: () => device.lastAuth === undefined,
}));
vi.mock('@/core/preferences/appLock', () => ({ getLockAppWithAuthState: () => true }));
vi.mock('@/core/appState/appState', () => ({ getCurrentAddress: () => 'the account' }));
vi.mock('@/platform/browserSheet', () => ({ openBrowserSheet: device.sheet }));
vi.mock('expo-battery', () => ({ getPowerStateAsync: device.power }));
vi.mock('@/sync/card/nuvelaToken', () => ({ getNuvelaToken: () => 'the token' }));
vi.mock('@/sync/card/postToCardService', () => ({
  postToCardService: () => Promise.reject(new Error('Offline')),
}));

const own = 'https://own.test/';
const foreign = 'https://foreign.test/';
const insets = { top: 1, bottom: 2, left: 3, right: 4 };
const gates = 'MainButton StatusBar Toaster Emitter AuthApi WalletAPI DappClient SupportAPI'.split(' ');
/**
 * Opens every gate: 'MainButton' becomes `useMainButton: true`. An `api` of `{}` closes them all.
 */
const all: PageApi = Object.fromEntries(gates.map((name) => [`use${name}`, true]));

/** Whatever a page has brought about, in the app or in its own callbacks. */
let effects: unknown[][];
/**
 * `void` keeps the result undefined, since `push` would hand a length to the code under test.
 * `effects` is looked up when the note is taken, so it is the list of the running test.
 */
const note =
  (name: string) =>
  (...args: unknown[]) =>
    void effects.push([name, ...args]);
/**
 * For functions that give a promise. It notes the first argument alone, so a link opened by the
 * system is `['system', url]` whatever else is passed.
 */
const noting = (name: string) => async (argument?: unknown) => note(name)(argument);

beforeEach(() => {
  effects = [];
  device.lastAuth = undefined;
  device.sheet.mockImplementation(note('sheet'));
  // Waits inside the app take no real time: `openPage` runs the timers out.
  vi.useFakeTimers();
  vi.spyOn(Linking, 'openURL').mockImplementation(noting('system'));
  vi.spyOn(supportChat, 'logEvent').mockImplementation(async (...args) => note('event')(...args));
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * A host with the source `own` and every gate open; `changes` replace whole members. The cast is
 * needed because `navigation`, `authContext` and others have just the parts that these tests
 * reach.
 */
function makeHost(changes: Partial<PageHost> = {}): PageHost {
  return {
    sourceUrl: own,
    api: all,
    isTestnet: false,
    address: Address.parse(`0:${'0'.repeat(64)}`),
    navigation: {
      navigate: note('navigate'),
      // The user declines to set up a lock, hence `isSecured: false` in the table of calls.
      // `authenticate` below succeeds and sets the 77 that `getLastAuthTimestamp` then gives.
      navigateMandatoryAuthSetup: ({ callback }: { callback(is: boolean): void }) => callback(false),
    },
    authContext: { authenticate: async () => Object.assign(device, { lastAuth: 77 }) },
    toaster: { show: note('toast') },
    statusBar: { setStyle: note('style'), setBackgroundColor: note('color') },
    dispatchMainButton: note('button'),
    dispatchNavigationOptions: note('options'),
    setLoaded: note('loaded'),
    close: note('close'),
    openForPage: (open: () => void) => open(),
    onEnroll: note('enroll'),
    setSubscribed: note('subscribed'),
    updateLocalStorageStatus: note('storage'),
    onSupport: note('support'),
    onSupportWithMessage: note('support'),
    ...changes,
  } as never;
}

interface Setting {
  host?: PageHost;
  channels?: PageChannels;
  address?: string;
  /** What the page has done before the app's script runs, as it can on Android. */
  early?: string;
}

/** A document with the script that a phone gives it. `cb` is a callback for its calls. */
function openPage({ host = makeHost(), channels = {}, address = own, early = '' }: Setting = {}) {
  const { origin } = new URL(address);
  const posted: string[] = [];
  // Has no `localStorage` unless `early` makes one, which is why a probe of a plain page reports
  // that the object is not available.
  const page = createContext({ crypto, location: { origin }, addEventListener() {}, cb: note('cb') });
  const run = (script: string) => runInContext(script, page);
  // An answer is a script that the app runs in the page, so `reply` is simply `run`.
  const hear = (text: string) => routeMessage({ text, origin, address, reply: run }, host, channels);
  page.ReactNativeWebView = {
    postMessage(text: string) {
      // The greeting is not a call. Leaving it out makes `posted[0]` the first call that a script
      // makes.
      if (readGreeting(text) !== null) return;
      posted.push(text);
      // Delivered after the running script has finished, as a real message would be. A page can
      // thus make a second call while the first is still open.
      queueMicrotask(() => hear(text));
    },
  };
  // A top-level `var` makes `window` a global that refers to the global object itself. `early` has
  // to run now, so that it can replace built-ins before the app's script uses them.
  run(`var window = this; ${early}`);
  // The wrapper is not strict, so a spy could read its text through `caller` if nothing inside
  // stopped it.
  run(`(function () {\n${markedScript(pageScripts(host.sourceUrl, host.api, insets, channels))};\n})();`);

  /** The effects of a piece of work, once all has come to rest. */
  const effectsOf = async (work: () => unknown) => {
    work();
    await vi.runAllTimersAsync();
    // `splice` empties the list as it hands it over, so a second `ask` on the same page starts
    // from nothing.
    return effects.splice(0);
  };
  return {
    run,
    posted,
    ask: (script: string) => effectsOf(() => run(script)),
    // Hands text straight to the app, past the page's own objects, so a call can be tried for
    // which this page was given no method.
    post: (text: string) => effectsOf(() => hear(text)),
  };
}

const auth = `window['quillon-auth']`;
const wallet = `window['dapp-wallet']`;
const client = `window['dapp-client']`;
const support = `window['dapp-support']`;
const button = `window['main-button']`;
/**
 * The network and the token are the page's own claims. The app has to replace both, as the test of
 * adding a card checks.
 */
const card = `{ cardId: 'c', cardholderName: 'n', primaryAccountNumberSuffix: '1', isTestnet: true, token: 'mine' }`;
const chat = (initMessage?: object) => ['navigate', 'NuvelaAIChat', { userId: 'u', initMessage }];
const options = (type: string, change: object) => ['options', { type, ...change }];
const noStorage = { isAvailable: false, isObjectAvailable: false, keys: [], totalSizeBytes: 0 };

/** Who may: everybody, the source's origin, that origin behind a gate, or everybody behind the gate of a prefix. */
type Right = 'all' | 'own' | 'gated' | 'prefix';
/**
 * The key type asks for a row per method, so a new name without one doesn't compile. The effect is
 * the single entry that the call leaves when it is allowed. `getLastAuthTime` expects 0 because
 * nobody has authenticated yet.
 */
const calls: Record<keyof typeof DAppWebViewAPIMethod, [script: string, Right, effect: unknown[]]> = {
  getLocalStorageStatus: [
    checkLocalStorageScript,
    'all',
    ['storage', { ...noStorage, error: 'localStorage object is not available' }],
  ],
  getLastAuthTime: [`${auth}.getLastAuthTime(cb)`, 'gated', ['cb', 0]],
  authenticate: [`${auth}.authenticate(cb)`, 'gated', ['cb', { isAuthenticated: true, lastAuthTime: 77 }]],
  lockAppWithAuth: [`${auth}.lockAppWithAuth(cb)`, 'gated', ['cb', { isSecured: false }]],
  walletIsEnabled: [`${wallet}.isEnabled(cb)`, 'gated', ['cb', true]],
  walletCheckIfCardIsAlreadyAdded: [`${wallet}.checkIfCardIsAlreadyAdded('1', cb)`, 'gated', ['cb', false]],
  walletCheckIfCardsAreAdded: [`${wallet}.checkIfCardsAreAdded(['c'], cb)`, 'gated', ['cb', false]],
  walletCanAddCard: [`${wallet}.canAddCard('c', cb)`, 'gated', ['cb', true]],
  walletAddCardToWallet: [`${wallet}.addCardToWallet(${card}, cb)`, 'gated', ['cb', false]],
  eventEmitter: [`window['dapp-emitter'].transferEvent('appReady')`, 'prefix', ['loaded']],
  openUrl: [`${client}.openUrl('tg://resolve')`, 'all', ['system', 'tg://resolve']],
  closeApp: [`${client}.closeApp()`, 'all', ['close']],
  openEnrollment: [`${client}.openEnrollment('p')`, 'own', ['enroll', 'p']],
  mainButton: [`${button}.setText('Pay')`, 'prefix', ['button', { type: 'setText', text: 'Pay' }]],
  statusBar: [`window['status-bar'].statusBar.setStatusBarBackgroundColor('#f00')`, 'prefix', ['color', '#f00']],
  toaster: [`toaster.show({ message: 'm', type: 'error' })`, 'prefix', ['toast', { message: 'm', type: 'error' }]],
  lockScroll: [`${client}.lockScroll(true)`, 'all', options('setLockScroll', { lockScroll: true })],
  subscribed: [`${client}.subscribed(true)`, 'all', ['subscribed']],
  showKeyboardAccessoryView: [
    `${client}.showKeyboardAccessoryView(true)`,
    'all',
    options('setShowKeyboardAccessoryView', { showKAV: true }),
  ],
  backPolicy: [`${client}.setBackPolicy('any')`, 'all', options('setBackPolicy', { backPolicy: 'any' })],
  showIntercom: [`${support}.show()`, 'gated', ['support']],
  showIntercomWithMessage: [`${support}.openWithMessage('Hi')`, 'gated', ['support', { message: 'Hi' }]],
  navigate: [`${client}.navigate('Theme')`, 'gated', ['navigate', 'Theme']],
  aiChat: [`${client}.aiChat('u')`, 'gated', chat()],
  aiChatMessage: [`${client}.aiChatMessage('u', 'Hi')`, 'gated', chat({ type: 'message', message: 'Hi' })],
  aiChatTx: [`${client}.aiChatTx('u', { id: 1 })`, 'gated', chat({ type: 'tx', tx: { id: 1 } })],
  intercomTrackEvent: [`${support}.trackEvent('e', { a: 1 })`, 'gated', ['event', 'e', { a: 1 }]],
};

describe('the methods', () => {
  // The call is captured once on a page that has everything, then sent again from pages that lack
  // the gates or the origin.
  it.each(Object.entries(calls))('%s acts for those who may, and for nobody else', async (member, row) => {
    const [script, right, effect] = row;
    const page = openPage();
    expect(await page.ask(script)).toEqual([effect]);
    const message = JSON.parse(page.posted[0]!);
    expect(message.data.name.startsWith(DAppWebViewAPIMethod[member as keyof typeof calls])).toBe(true);

    // Made by hand.
    const text = JSON.stringify({ ...message, id: 0 });
    // The promise never settles, so the engine leaves a note of being asked and no answer that
    // would mix with the effects.
    const channels = {
      injectionEngine: { execute: (data: unknown) => new Promise<never>(() => note('engine')(data)) },
    };
    // These two objects are not injected where the gate or the origin is wanting. With `cb` in
    // their place, an answer sent by mistake shows up as an effect.
    const early = `for (const name of ['quillon-auth', 'dapp-wallet']) window[name] = { __response: cb };`;
    const withoutGate = await openPage({ host: makeHost({ api: {} }), channels, early }).post(text);
    // A whole name is consumed behind a closed gate, so 'gated' expects nothing, not even the
    // engine. A prefix lets go of the call, and the engine gets it. `openEnrollment` needs the
    // origin but no gate, so it still acts.
    const expected = { all: [effect], own: [effect], gated: [], prefix: [['engine', message.data]] };
    expect(withoutGate).toEqual(expected[right]);
    // Now the gates are open and the origin is wrong. Prefixes don't ask for the origin, so they
    // act along with 'all'.
    const ofStranger = await openPage({ address: foreign, channels, early }).post(text);
    expect(ofStranger).toEqual(right === 'all' || right === 'prefix' ? [effect] : []);
  });

  // Wrong arguments and unknown names have no effect, not even an answer. The two `setParams` rows
  // fail for one reason each: the first lacks `isActive`, the second has 'reddish' for a color.
  // 'constructor' and 'toString' are there because a lookup on a plain object would find them.
  it.each([
    `${client}.lockScroll('yes')`,
    `${client}.setBackPolicy({})`,
    `${client}.openUrl(['tg://resolve'])`,
    `${client}.navigate('WalletBackup')`,
    `${support}.openWithMessage('')`,
    `${button}.setText({})`,
    `${button}.setParams({ text: 't', textColor: 'red', color: 'red', isVisible: true })`,
    `${button}.setParams({ text: 't', textColor: 'red', color: 'reddish', isVisible: true, isActive: true })`,
    `window['status-bar'].statusBar.setStatusBarStyle('auto')`,
    `window['status-bar'].statusBar.setStatusBarBackgroundColor('url(x)')`,
    `window['dapp-emitter'].transferEvent('other')`,
    ...['no JSON', 'null', '{"data":{"name":"constructor"}}', '{"data":{"name":"main-button.toString"}}'].map(
      (text) => `ReactNativeWebView.postMessage('${text}')`,
    ),
  ])('%s changes nothing', async (script) => expect(await openPage().ask(script)).toEqual([]));

  it('answers one call at a time, and lets a callback make the next', async () => {
    const page = openPage();
    const again = `function (answer) { cb(answer); ${wallet}.isEnabled(cb); }`;
    // The second call meets the first still open and is refused. Then 5, which is no card id,
    // gives false, and the `isEnabled` made inside that callback gives true: by then the first
    // call must already count as finished.
    expect(await page.ask(`${wallet}.canAddCard(5, ${again}); ${wallet}.isEnabled(cb)`)).toEqual([
      ['cb', { error: 'wallet.inProgress' }],
      ['cb', false],
      ['cb', true],
    ]);
    // The refusals overtake the answer of `lockAppWithAuth`, and their shape depends on the
    // method: `authenticate` adds `isAuthenticated: false`.
    expect(
      await page.ask(`${auth}.lockAppWithAuth(cb); ${auth}.authenticate(cb); ${auth}.getLastAuthTime(cb)`),
    ).toEqual([
      ['cb', { isAuthenticated: false, error: 'auth.inProgress' }],
      ['cb', { error: 'auth.inProgress' }],
      ['cb', { isSecured: false }],
    ]);
    // The last real answer stays readable on the object; the refusals must leave no trace in it.
    expect(page.run(`${auth}.params`)).toEqual({ isSecured: false });
  });

  it('asks who is there only after a while, and tells a refusal', async () => {
    const page = openPage({
      host: makeHost({ authContext: { authenticate: () => Promise.reject('canceled') } as never }),
    });
    // Nobody has authenticated yet, so the host is asked and rejects. The page hears of the
    // refusal but not of the reason, 'canceled'.
    expect(await page.ask(`${auth}.authenticate(cb)`)).toEqual([['cb', { isAuthenticated: false }]]);
    // With `lastAuth` set the user isn't asked. The host would still reject, so the true below
    // shows that it was not called.
    device.lastAuth = 5;
    expect(await page.ask(`${auth}.authenticate(cb)`)).toEqual([['cb', { isAuthenticated: true, lastAuthTime: 5 }]]);
    expect(page.run(`${auth}.params.lastAuthTime`)).toBe(5);
  });

  it("adds a card with the app's token and network, and offers one in doubt", async () => {
    const add = vi.spyOn(WalletService, 'addCardToWallet').mockResolvedValue(true);
    // A check that fails must not hide a card, so the answer expected below is true.
    vi.spyOn(WalletService, 'canAddCard').mockRejectedValue(new Error('No wallet'));
    const page = openPage();
    expect(await page.ask(`${wallet}.addCardToWallet(${card}, cb)`)).toEqual([['cb', true]]);
    // The page said 'mine' and true. The token comes from the app and the network from the host.
    expect(add.mock.calls[0]![0]).toMatchObject({ cardId: 'c', token: 'the token', isTestnet: false });
    expect(await page.ask(`${wallet}.canAddCard('c', cb)`)).toEqual([['cb', true]]);
  });

  it("counts a page's storage, and clears the error of an earlier probe", async () => {
    const page = openPage({
      early: `var items = new Map([['ab', 'cde']]);
        var localStorage = {
          get length() { return items.size; }, key: (index) => [...items.keys()][index],
          getItem: (key) => items.get(key), setItem: (key, value) => items.set(key, value), removeItem: (key) => items.delete(key),
        };`,
    });
    // 'ab' and 'cde' are 5 characters, counted as 2 bytes each, hence 10. `toStrictEqual` matters:
    // it tells `error: undefined` from a missing key, and that key is what clears an earlier
    // error.
    expect(await page.ask(checkLocalStorageScript)).toStrictEqual([
      ['storage', { isAvailable: true, isObjectAvailable: true, keys: ['ab'], totalSizeBytes: 10, error: undefined }],
    ]);
  });
});

describe('the main button', () => {
  const params = { text: 'Pay', textColor: 'white', color: '#00f', isVisible: true, isActive: true };
  // Uses the real button state in place of a note, so a test sees what the dispatched actions add
  // up to.
  function withButton() {
    const { mainButton } = createHostState();
    return { mainButton, page: openPage({ host: makeHost({ dispatchMainButton: mainButton.dispatch }) }) };
  }

  it('runs the newest callback that is left, down to the first', async () => {
    const { mainButton, page } = withButton();
    await page.ask(`var a = () => cb('a'), b = () => cb('b'); ${button}.onClick(a); ${button}.onClick(b)`);
    // With nothing removed b runs, without b it is a, and without either nothing does, so three
    // presses leave two effects. The page picks the callback at the time of the press: the loop
    // never yields, so the app can't have heard of a removal yet.
    for (const script of ['', `${button}.offClick(b)`, `${button}.offClick(a)`]) {
      page.run(script);
      mainButton.get().onPress!();
    }
    expect(effects).toEqual([
      ['cb', 'b'],
      ['cb', 'a'],
    ]);
  });

  it('keeps what new parameters leave out, and is silent about a repetition', async () => {
    const { mainButton, page } = withButton();
    const setParams = (more = {}) => `${button}.setParams(${JSON.stringify({ ...params, ...more })});`;
    await page.ask(
      `${setParams({ disabledColor: 'grey', text: 'Wait', onPress: 1 })} ${button}.showProgress(); ${setParams()}`,
    );
    // The second `setParams` names no `disabledColor`, so 'grey' stays, as does the progress sign,
    // while 'Wait' gives way to 'Pay'. The `onPress` that the page sent is not taken over.
    expect(mainButton.get()).toEqual({ ...params, disabledColor: 'grey', isProgressVisible: true });
    mainButton.subscribe(note('changed'));
    // These calls repeat values that already hold, so the listener must not run. `hide` then
    // changes one and is told once.
    expect(await page.ask(`${setParams()} ${button}.show(); ${button}.enable()`)).toEqual([]);
    expect(await page.ask(`${button}.hide()`)).toEqual([['changed']]);
  });
});

describe('requests', () => {
  // Holds what could end a string, a template or a script element, the two line separators, and a
  // piece of code that would leave a note in `effects` if it ever ran.
  const awkward = `"'\`\\ </script> \u2028 \u2029 \${1} '); cb('ran'); ('`;
  const withX = createInjectSource({ config: { address: awkward } as never, safeArea: insets });

  it('answers each by its id, once, with every value as it was', async () => {
    const waiting: (() => void)[] = [];
    const execute = (data: unknown) =>
      new Promise<EngineAnswer>((done) => waiting.push(() => done({ type: 'ok', data })));
    const page = openPage({ channels: { beforeLoadScript: withX, injectionEngine: { execute } } });
    // A closing tag or a raw separator must not appear in the source as it is, so the value has to
    // be escaped and still arrive unchanged.
    expect(withX).not.toMatch(/<\/script|[\u2028\u2029]/);

    await page.ask(`var x = window['quillon-x']; x.call('tx', 1, cb); x.call('sign', x.config.address, cb)`);
    // Answered backwards, so 'sign' comes first. Were answers matched by order instead of by id,
    // the two results would be swapped.
    for (const answer of waiting.reverse()) answer();
    expect(await page.ask('')).toEqual([
      ['cb', { type: 'ok', data: { name: 'sign', args: awkward } }],
      ['cb', { type: 'ok', data: { name: 'tx', args: 1 } }],
    ]);
    // The callback of an id goes with its first answer, so a repetition finds none.
    expect(await page.ask(`x.__response({ id: 0, data: 'again' })`)).toEqual([]);
  });

  // An error answer and a broken engine look the same to the page: code 100, with the engine's own
  // message left out. 300 is for a transaction that was rejected.
  const unknown = { type: 'error', error: { code: 100, message: 'Unknown error' } };
  it.each<[EngineAnswer | null, object]>([
    [
      { type: 'ok', data: { state: 'sent', result: 'cell' } },
      { type: 'success', result: 'cell' },
    ],
    [
      { type: 'ok', data: { state: 'rejected', result: null } },
      { type: 'error', error: { code: 300, message: 'Transaction rejected' } },
    ],
    [{ type: 'error', message: 'Invalid arguments' }, unknown],
    [null, unknown],
  ])('tells "quillon-bridge" of %j in its own words', async (answer, told) => {
    // null in the table makes the engine reject instead of answering.
    const execute = async () => answer ?? Promise.reject(new Error('Broken'));
    const beforeLoadScript = quillonBridgeSource({ version: 1 } as never);
    const page = openPage({ channels: { beforeLoadScript, injectionEngine: { name: 'quillon-bridge', execute } } });
    expect(await page.ask(`window['quillon-bridge'].call('send', {}, cb)`)).toEqual([['cb', told]]);
  });

  // These differ from `own` in the host, the scheme, the port or a subdomain, and one such
  // difference is enough to make another origin.
  it.each([foreign, 'http://own.test/', 'https://own.test:444/', 'https://sub.own.test/'])(
    '%s gets nothing of what was meant for the source, and cannot read it',
    async (address) => {
      const injectionEngine = { execute: noting('engine') as never };
      const channels = { beforeLoadScript: withX, injectionEngine, onMessage: note('opener') };
      // Replaces built-ins that the app's script calls and walks up `caller` from there,
      // collecting the source of the functions it can reach. The dot records the call itself.
      const early = `var read = '';
        function spy(holder, name) {
          var real = holder[name];
          holder[name] = function replaced() {
            try { for (var above = replaced.caller; above; above = above.caller) read += above; } catch (_) {}
            read += '.';
            return real.apply(this, arguments);
          };
        }
        spy(Object, 'freeze'); spy(Object, 'defineProperty'); spy(window, 'addEventListener');`;
      const page = openPage({ address, channels, early });
      // Dots alone: the built-ins were called, so the spy was at work, yet no source was read. An
      // empty string would prove nothing and fails.
      expect(page.run('read')).toMatch(/^\.+$/);
      // What is left are the interfaces behind prefixes, which ask for a gate alone, and
      // `quillon`. 'quillon-x', 'quillon-auth' and 'dapp-wallet' have to be absent.
      expect(page.run('Object.keys(window).filter((name) => /quillon|-|toaster/.test(name)).join()')).toBe(
        'main-button,status-bar,toaster,dapp-emitter,quillon',
      );
      // A call written by hand reaches neither the engine nor the opener's `onMessage`.
      expect(await page.post('{"id":0,"data":{"name":"tx"}}')).toEqual([]);
    },
  );

  it('lets a bridge that follows the address go along', async () => {
    // `followsAddress` lifts the bond to the source: the script and `onMessage` then serve a page
    // of another origin too, and the opener is told its address.
    const channels = {
      beforeLoadScript: 'window.quillon = { bridge: 1 };',
      onMessage: note('opener'),
      followsAddress: true,
    };
    const page = openPage({ address: foreign, channels });
    expect(page.run('quillon')).toEqual({ bridge: 1 });
    expect(await page.post('Hi')).toEqual([['opener', expect.objectContaining({ text: 'Hi', address: foreign })]]);
  });

  it('freezes every global, each with its sign of being there', () => {
    const page = openPage({ channels: { beforeLoadScript: withX + quillonBridgeSource({} as never) } });
    const names = page.run('Object.keys(window).filter((name) => /quillon|-|toaster/.test(name))') as string[];
    const globals = names.map((name) => page.run(`window['${name}']`));
    // Frozen, so a page can't swap a method once the object is there.
    expect(globals.every(Object.isFrozen)).toBe(true);
    // Pages see these exact spellings, so `AVAILIBLE` has to stay as it is. The list also fixes
    // the order in which the globals are made.
    expect(globals.flatMap((one) => Object.keys(one).filter((name) => one[name] === true))).toEqual([
      '__MAIN_BUTTON_AVAILIBLE',
      '__STATUS_BAR_AVAILIBLE',
      '__TOASTER_AVAILIBLE',
      '__EMITTER_READY',
      '__AUTH_AVAILIBLE',
      '__DAPP_WALLET_AVAILABLE',
      '__DAPP_CLIENT_AVAILABLE',
      '__SUPPORT_AVAILABLE',
      '__IS_QUILLON_X',
      '__QUILLON_BRIDGE_AVAILIBLE',
    ]);
  });
});

describe("a page's address", () => {
  const plain = { closeApp: false, openUrl: null, backPolicy: 'close', openEnrollment: false, showKAV: false };
  // Just 'true' counts, so `closeApp=1` is off, and so is 'true#top', because the fragment stays
  // in the last value. `%253A` turns to `%3A` in the query and to ':' in the second decoding.
  // Splitting at '?' keeps 'openEnrollment=true' and loses what follows the second one.
  it.each([
    ['', {}],
    ['?backPolicy=back&showKAV=true&lockScroll=false', { backPolicy: 'back', showKAV: true, lockScroll: false }],
    ['?backPolicy=lock&closeApp=1&lockScroll=yes', {}],
    ['?lockScroll=true&markAsShown=true&subscribed=true', { lockScroll: true, markAsShown: true, subscribed: true }],
    ['?openUrl=https%253A%252F%252Fa.test', { openUrl: 'https://a.test' }],
    ['?openEnrollment=true?closeApp=true', { openEnrollment: true }],
    ['?closeApp=true#top', {}],
  ])('%j', (query, record) =>
    expect(extractWebViewQueryAPIParams(own + query)).toEqual({
      ...plain,
      markAsShown: false,
      subscribed: false,
      ...record,
    }),
  );

  const close = options('setBackPolicy', { backPolicy: 'close' });
  const cardSite = `${settings.NUVELA_URL}/`;
  // `subscribed` is noted first; then closing, enrolling, a link and the options exclude one
  // another in that order. `%25` becomes '%', which can't be decoded again, so `closeApp=true` is
  // lost with it and the back policy remains. In the last row the card site's name is mere user
  // information before the '@': the host is a.test, and no link is opened.
  it.each([
    [own, own, [close, options('setShowKeyboardAccessoryView', { showKAV: false })]],
    [own, `${own}?openUrl=%25&closeApp=true`, [close]],
    [own, `${foreign}?closeApp=true&backPolicy=back&subscribed=true`, [['subscribed'], ['close']]],
    [own, `${own}?openEnrollment=true&openUrl=tg://a`, [['enroll']]],
    [own, `${foreign}?openEnrollment=true`, []],
    [own, `${own}?openUrl=https://a.quillon.test`, [['sheet', 'https://a.quillon.test/']]],
    [own, `${own}?openUrl=https://a.test`, []],
    [own, `${own}?openUrl=nothing`, []],
    [cardSite, `${cardSite}?openUrl=https://a.test`, [['system', 'https://a.test/']]],
    [cardSite, `${cardSite}?openUrl=javascript:1`, []],
    [cardSite, `${foreign}?openUrl=https://a.test`, []],
    [own, `${cardSite}?openUrl=https://a.test`, []],
    [`${settings.NUVELA_URL}@a.test/`, `${settings.NUVELA_URL}@a.test/?openUrl=https://a.test`, []],
  ])('in a view of %s, %s', (sourceUrl, address, expected) => {
    followQuery(address, makeHost({ sourceUrl }));
    expect(effects).toEqual(expected);
  });
});

// 0.21 is enough for 200 ms, 0.2 is not. `Math.fround(0.2)` lies slightly above 0.2 and still has
// to count as low. A level of -1 gets 300 too, low power mode outweighs a full battery, and a
// reading that fails gives the shorter 200.
it.each([
  [{ batteryLevel: 0.21, lowPowerMode: false }, 200],
  [{ batteryLevel: Math.fround(0.2), lowPowerMode: false }, 300],
  [{ batteryLevel: -1, lowPowerMode: false }, 300],
  [{ batteryLevel: 1, lowPowerMode: true }, 300],
  [null, 200],
])('with the power state %j a page gets %i ms to settle', async (state, ms) => {
  device.power.mockImplementation(async () => state ?? Promise.reject(new Error('Unknown')));
  expect(await settlingTime()).toBe(ms);
});
