/*
 * Covers the search from typed text to the address that is opened: the index of web apps, the
 * suggestions of both engines, the hook that keeps them in order, and the final choice. The
 * network is stubbed throughout, with an immediate answer or with promises that the test settles
 * in an order of its own.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { settings } from '@/core/settings';
import { buildDAppIndex } from './dappIndex';
import { resolveChoice } from './resolveChoice';
import { fetchSuggestions, searchPageUrl, useBrowserWebSearchSuggestions } from './webSuggestions';
import { wellKnownDApps } from './wellKnownDApps';

afterEach(() => void vi.unstubAllGlobals());

const find = buildDAppIndex(
  [
    { name: 'Tiny Chess Club', url: 'https://Board.test/My_Games' },
    { name: 'My market', url: 'https://fragment.test' },
    { name: 'Second wallet', url: 'https://fragment.test' },
    { name: 'Bare', url: 'cards.test/bare' },
    { name: 'Homeless app', url: 'tg://resolve' },
  ],
  wellKnownDApps('fragment=https://fragment.test&blog=https://t.test/blog&blog.title=Chain news&dex=https://dex.test'),
);

test.each([
  [' CHESS ', ['Tiny Chess Club']],
  ['hess', []],
  ['tiny ch', ['Tiny Chess Club']],
  ['board.t', ['Tiny Chess Club']],
  ['https://board.test/my_g', ['Tiny Chess Club']],
  ['fragment', ['My market']],
  ['second', []],
  ['dex', []],
  ['app', ['Homeless app']],
  ['resolve', []],
  ['c', ['Bare', 'Chain news', 'Tiny Chess Club']],
  ['t', ['Chain news', 'Homeless app', 'Tiny Chess Club']],
  ['  ', []],
])('the index for "%s"', (text, titles) => {
  // Results follow the matched words, not the order of insertion: for "c" these are "cards.test",
  // "chain news" and "chess". Tiny Chess Club also matches by "club" but is given once.
  expect(find(text).map(({ title }) => title)).toEqual(titles);
});

test('an address comes back as it was stored', () => {
  expect(find('club')).toMatchObject([{ url: 'https://Board.test/My_Games', source: 'dapp' }]);
});

test('an app with an endless name and address is found like any other', () => {
  // Name and address are about 80,000 characters each. Walked by recursion at full length they
  // could exhaust the stack, so words and queries are cut alike, and the full address still finds
  // its app.
  const app = { name: 'Tea '.repeat(20_000), url: `https://tea.test/${'a'.repeat(80_000)}` };
  const find = buildDAppIndex([app], []);
  for (const text of ['t', 'https', app.url]) expect(find(text).map(({ url }) => url === app.url)).toEqual([true]);
});

const phrases = (...texts: string[]) => texts.map((phrase) => ({ phrase }));

// A row is its title, or its title and what it searches for.
test.each([
  ['google', 'a&b', ['a&b', ['c', 'a&b', 'c', 'd', 'e', 'f'], {}], ['a&b', 'c', 'd', 'e']],
  ['google', 'a', ['a', []], ['a']],
  ['google', '1+2', ['1+2', ['= 3']], ['1+2', ['= 3', '1+2']]],
  ['google', '=1+2', ['=1+2', ['= 3']], ['=1+2', '= 3']],
  ['google', 'a', ['a'], []],
  ['google', 'a', ['a', [1]], []],
  ['ddg', 'a&b', phrases('c', 'a&b', 'c', 'd', 'e', 'f'), ['a&b', 'c', 'd', 'e']],
  ['bing', '1+2', phrases('= 3'), ['1+2', '= 3']],
  ['ddg', 'a', [], []],
  ['ddg', 'a', [{ text: 'b' }], []],
])('%s suggests for "%s" with %j', async (engine, query, answer, rows) => {
  // The typed text leads, repeats are dropped, and of six suggestions "f" no longer fits. A Google
  // result such as "= 3" searches for the sum that was typed, unless the text itself begins with
  // "=". A malformed answer gives no rows, not even the typed text.
  const fetch = vi.fn(async (_url: string) => Response.json(answer));
  vi.stubGlobal('fetch', fetch);
  // Encoding turns "a&b" into "a%26b"; a bare "&" would end the parameter after "a".
  const q = encodeURIComponent(query);
  // "bing" takes the second branch: an engine that isn't known is treated as DuckDuckGo.
  const [service, page] =
    engine === 'google'
      ? [`${settings.GOOGLE_SUGGEST_URL}/complete/search?q=${q}&client=firefox`, `${settings.GOOGLE_SEARCH_URL}/search`]
      : [`${settings.DUCKDUCKGO_URL}/ac/?kl=wt-wt&q=${q}`, `${settings.DUCKDUCKGO_URL}/`];
  expect(await fetchSuggestions(query, engine, new AbortController().signal)).toEqual(
    rows.map((row) => {
      // "c" becomes title and search in one, while ['= 3', '1+2'] shows "= 3" and searches for
      // "1+2".
      const [title = '', searched = title] = [row].flat();
      return { title, url: `${page}?q=${encodeURIComponent(searched)}`, source: 'web-search' };
    }),
  );
  expect(fetch.mock.calls[0]?.[0]).toBe(service);
});

test('half an emoji can be searched for', () => {
  // `encodeURIComponent` throws on a lone surrogate. The half has to become the replacement
  // character first, which is encoded as %EF%BF%BD.
  expect(searchPageUrl('😀\ud83d', 'ddg')).toMatch(/\?q=%F0%9F%98%80%EF%BF%BD$/);
});

test('an answer that comes after a newer one is dropped, and a failure leaves the typed text', async () => {
  // Holds the resolver of each request in the order they were sent: 0 for "a", 1 for "ab", 2 for
  // "abc ".
  const answers: ((response: Response) => void)[] = [];
  vi.stubGlobal('fetch', () => new Promise((resolve) => answers.push(resolve)));
  const { result, rerender } = renderHook((text) => useBrowserWebSearchSuggestions(text, 'ddg'), { initialProps: 'a' });
  const titlesAfter = async (request: number, response: Response) => {
    await act(async () => {
      answers[request]!(response);
      // Reading the body takes further promise steps. A timer runs after those, so the hook's
      // state has settled before it is read.
      await new Promise((resolve) => setTimeout(resolve));
    });
    return result.current.map(({ title }) => title);
  };
  rerender('ab');
  expect(await titlesAfter(1, Response.json(phrases('abbey')))).toEqual(['ab', 'abbey']);
  expect(await titlesAfter(0, Response.json(phrases('ant')))).toEqual(['ab', 'abbey']);
  rerender('abc ');
  expect(await titlesAfter(2, new Response(null, { status: 503 }))).toEqual(['abc ']);
  rerender('');
  // Clearing the box empties the list at once and sends nothing, so the count of requests stays at
  // 3.
  expect([result.current, answers.length]).toEqual([[], 3]);
});

test.each([
  ['Shy.test/a', undefined, { url: 'https://shy.test/a' }],
  ['https://shy.test/', 'https://first.test', { url: 'https://shy.test/' }],
  ['https://down.test', undefined, { error: 'urlNotReachable' }],
  ['https://down.test', 'https://first.test', { url: 'https://first.test' }],
  ['javascript://shy.test/%0aalert(1)', undefined, { error: 'invalidUrl' }],
  ['https://', 'https://first.test', { error: 'invalidUrl' }],
])('choosing %s before %s', async (address, fallback, resolved) => {
  vi.stubGlobal('fetch', async (url: string) => {
    if (url.includes('down')) throw new TypeError('Failed to fetch');
    return new Response(null, { status: 405 });
  });
  expect(await resolveChoice(address, fallback)).toEqual(resolved);
});
