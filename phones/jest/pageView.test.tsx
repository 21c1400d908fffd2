/*
 * Drives the page view through a mocked react-native-webview and checks what it lets through in
 * each direction. The mock keeps the props of its latest render in mockView; post and report call
 * the handlers found there, as the library would, while load runs the injected script in a fresh
 * VM context that plays the page. What the view passes on collects in events and messages. A test
 * has to call show before it loads, posts or reports, since the handlers come from that render.
 */
import { createContext, runInContext } from 'node:vm';
import { beforeEach, expect, jest, test } from '@jest/globals';
import { act, render } from '@testing-library/react-native';
import { Image } from 'expo-image';
import { createRef } from 'react';
import { Networking } from 'react-native';
import { isIos } from '@/platform/os';
import { PageView } from '@/platform/PageView';
import type { PageMessage, PageViewHandle } from '@/platform/pageView/types';
import { clearWebContent, WebViewCacheSweeper } from '@/platform/WebViewCache';

/** The library's view of the moment, and what it was told. */
const mockView = {
  // biome-ignore lint/suspicious/noExplicitAny: the test hands the handlers no more of an event than they read
  props: {} as Record<string, any>,
  made: 0,
  told: [] as string[],
  inject: (_script: string) => {},
};
// Jest lifts this call above the imports, and its factory may name outer variables only if they
// begin with mock. mockView is touched only inside methods, which run once the constant exists.
jest.mock('react-native-webview', () => {
  const { Component } = require('react');
  return class extends Component {
    componentDidMount = () => mockView.made++;
    injectJavaScript = (script: string) => mockView.inject(script);
    reload = () => mockView.told.push('reload');
    clearCache = (withDisk: boolean) => mockView.told.push(`clearCache ${withDisk}`);
    render() {
      mockView.props = this.props;
      return null;
    }
  };
});

const own = 'https://own.test';
const view = createRef<PageViewHandle>();
let events: string[];
let messages: PageMessage[];

const show = (uri = `${own}/`) =>
  render(
    <PageView
      ref={view}
      source={{ uri }}
      beforeLoad={[{ text: 'window.runs = (window.runs || 0) + 1;', origin: own }]}
      guard={() => false}
      onAddress={(address) => events.push(address)}
      onMessage={(message) => messages.push(message)}
      onFailure={({ description }) => events.push(description)}
      onProcessEnd={() => events.push('ended')}
    />,
  );

/** Android names the sender by its origin alone. */
const post = (origin: string, data: string) =>
  mockView.props.onMessage({ nativeEvent: { data, url: isIos ? `${origin}/page` : origin } });

const report = (handler: string, url: string) => mockView.props[handler]({ nativeEvent: { url } });

/** A new document in the view. Gives what runs a script there. */
function load(address: string, storage: object = {}) {
  const { origin } = new URL(address);
  const ReactNativeWebView = { postMessage: (text: string) => post(origin, text) };
  const page = createContext({ crypto, location: { origin }, addEventListener() {}, ReactNativeWebView, ...storage });
  const run = (script: string) => runInContext(script, page);
  // From here on whatever the view injects lands in the new document, even an answer to a message
  // from the one before. That is how a test notices an answer that should have been held back.
  mockView.inject = run;
  run('var window = this, answers = [];');
  report('onLoadStart', address);
  run(mockView.props.injectedJavaScriptBeforeContentLoaded);
  return run;
}

beforeEach(() => {
  events = [];
  messages = [];
  // props and inject carry over from the test before, until the next show and load.
  Object.assign(mockView, { made: 0, told: [] });
});

test('hears the origin that it shows, and answers the document that asked', async () => {
  await show();
  const answerAll = () => messages.forEach(({ text, reply }) => void reply(`answers.push('${text}');`));
  let page = load(`${own}/`);
  post(own, 'first');
  post('https://embedded.test', 'quillon-document:1');
  post('https://embedded.test', 'embedded');
  post('null', 'sandboxed');
  // The same script runs a second time in the same document, and runs must still be 1.
  page(mockView.props.injectedJavaScriptBeforeContentLoaded);
  answerAll();
  expect(page('answers + " " + runs')).toBe('first 1');

  page = load(`${own}/`);
  post(own, 'second');
  // This answers "first" again, too. Its document is gone, so only "second" may arrive.
  answerAll();
  expect(page('answers.join()')).toBe('second');

  const mark = page('__quillonDocument');
  page = load('https://foreign.test/');
  post(own, 'late');
  // A foreign page takes on the mark of the document before it. No answer may run there even so:
  // answers stays empty, hence the leading space, and runs is undefined because the beforeLoad
  // script is bound to the own origin.
  page(`window = { __quillonDocument: '${mark}' };`);
  answerAll();
  expect(page('answers + " " + typeof runs')).toBe(' undefined');
  expect(messages.map(({ origin, text }) => `${origin} ${text}`)).toEqual([`${own} first`, `${own} second`]);
});

test('reports each address once, and asks the guard about the top frame alone', async () => {
  await show();
  const { onLoadProgress, onShouldStartLoadWithRequest, originWhitelist } = mockView.props;
  // Eight reports of two addresses make two events. Progress at a known address adds none, and at
  // a pushed one it adds a third on Android alone.
  for (const url of ['/', '/', '/?closeApp=true', '/?closeApp=true']) {
    for (const handler of ['onLoadStart', 'onLoad']) report(handler, own + url);
  }
  onLoadProgress({ nativeEvent: { progress: 1, url: `${own}/?closeApp=true` } });
  onLoadProgress({ nativeEvent: { progress: 1, url: `${own}/pushed` } });
  expect(events).toEqual([`${own}/`, `${own}/?closeApp=true`, ...(isIos ? [] : [`${own}/pushed`])]);

  // The guard from show refuses everything, so the one true proves that it was not asked about an
  // inner frame. A frame of unknown position counts as the top one.
  const answers = [true, undefined, false].map((isTopFrame) =>
    onShouldStartLoadWithRequest({ url: 'tg:a', isTopFrame }),
  );
  expect([answers, originWhitelist]).toEqual([[false, false, true], ['*']]);
});

// Android names a load only once its document is there.
(isIos ? test : test.skip)('a load that never arrives leaves the page heard', async () => {
  await show();
  load(`${own}/`);
  report('onLoadStart', 'https://foreign.test/download?closeApp=true');
  // The foreign load has only begun, so its origin is not heard, and a message still carries the
  // address of the page shown.
  post('https://foreign.test', 'embedded');
  post(own, 'still here');
  expect([events, messages.map(({ text, address }) => `${address} ${text}`)]).toEqual([
    [`${own}/`],
    [`${own}/ still here`],
  ]);
});

test('a page that has another one begin to load never passes for it', async () => {
  await show();
  load(`${own}/`);
  // Android says "finished" of a load that the page gives up. iOS says it of the page's moves, with the address that is coming.
  const { onLoadStart, onLoad } = mockView.props;
  if (isIos) onLoadStart({ nativeEvent: { url: 'https://bank.test/', loading: true } });
  // Here loading is true on iOS and false on Android, and in neither case may the coming address
  // reach events.
  onLoad({ nativeEvent: { url: 'https://bank.test/', loading: isIos } });
  expect(events).toEqual([`${own}/`]);
});

test.each(['javascript:1', 'content://files/1', 'no address'])(
  'the source "%s" never reaches the library',
  async (uri) => {
    await show(uri);
    view.current!.reload();
    // One failure comes from showing and one from reload. No view is mounted, so made stays 0.
    expect([mockView.made, events]).toEqual([0, ['unsupported address', 'unsupported address']]);
  },
);

test("after its process has ended it reloads only when told, and Android's view is made anew", async () => {
  await show();
  load(`${own}/second`);
  mockView.props[isIos ? 'onContentProcessDidTerminate' : 'onRenderProcessGone']();
  expect([events.at(-1), mockView.made, mockView.told]).toEqual(['ended', 1, []]);
  await act(() => view.current!.reload());
  const after = [mockView.made, mockView.told, mockView.props.source.uri];
  // iOS reloads the view it has, whose source is still the first address. Android mounts a second
  // one, which starts at the address last reported and needs no reload.
  expect(after).toEqual(isIos ? [1, ['reload'], `${own}/`] : [2, [], `${own}/second`]);
});

test('no page learns where the phone is', async () => {
  await show();
  // Android's view tells every page, unasked, as soon as the app itself may know.
  const { geolocationEnabled = !isIos } = mockView.props;
  // A prop that is left out counts as true on Android, so only an explicit false passes there.
  expect(geolocationEnabled).toBe(false);
});

/** What a site has left behind. */
function siteStorage() {
  const texts = new Map([['session', 'of the last owner']]);
  const databases = new Set(['drafts']);
  const localStorage = {
    getItem: (key: string) => texts.get(key) ?? null,
    setItem: (key: string, text: string) => void texts.set(key, text),
    clear: () => texts.clear(),
  };
  const indexedDB = {
    databases: async () => [...databases].map((name) => ({ name })),
    deleteDatabase: (name: string) => databases.delete(name),
  };
  const cookies = new Map([['theme', 'dark']]);
  const document = {
    get cookie() {
      return Array.from(cookies, (pair) => pair.join('=')).join('; ');
    },
    set cookie(text: string) {
      // Attributes are dropped: "theme=; path=/" leaves theme with an empty value instead of
      // removing it.
      const [name, value] = text.split(/[=;]/) as [string, string];
      cookies.set(name, value);
    },
  };
  return { texts, databases, globals: { localStorage, indexedDB, document } };
}

test("the phone's next owner is signed in at no site, and finds no pictures", async () => {
  const emptied = [
    jest.spyOn(Networking, 'clearCookies').mockReturnValue(),
    jest.spyOn(Image, 'clearDiskCache').mockResolvedValue(true),
    jest.spyOn(Image, 'clearMemoryCache').mockResolvedValue(true),
  ];
  await render(<WebViewCacheSweeper />);
  expect(mockView.made).toBe(0);
  await act(() => clearWebContent());
  // Only a view can empty the cache of them all: it comes for a moment.
  await act(() => mockView.props.onLoadEnd());
  expect(mockView.told).toEqual(['clearCache true']);
  for (const store of emptied) expect(store).toHaveBeenCalledTimes(1);

  // There iOS empties the storage of all sites, too. On Android each is emptied as it opens, and only then.
  const { texts, databases, globals } = siteStorage();
  await show();
  load(`${own}/`, globals);
  await act(async () => {});
  expect([texts.has('session'), databases.size]).toEqual(isIos ? [true, 1] : [false, 0]);
  // As sites do when somebody signs out.
  texts.clear();
  texts.set('session', 'of the next owner');
  // The same storage opens again with no new clearing in between, so what the next owner stored
  // has to stay.
  load(`${own}/`, globals);
  expect(texts.get('session')).toBe('of the next owner');
});
