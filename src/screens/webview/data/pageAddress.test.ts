/*
 * Pins the exact addresses that pages are opened and shared with. The order within `visit` and
 * `looks` matters, since whole addresses are compared and new parameters go to the end in the
 * order they are set.
 */
import { expect, it } from 'vitest';
import { settings } from '@/core/settings';
import { addressToShare, browserPageAddress, type PageContext, servicePageAddress } from './pageAddress';

const context: PageContext = {
  address: 'EQ-_',
  lang: 'de',
  currency: 'EUR',
  themeStyle: 'dark',
  pushNotifications: false,
};
const visit = 'address=EQ-_&utm_source=quillon&utm_content=extension&ref=quillon';
const looks = 'currency=EUR&themeStyle=dark&theme-style=dark&theme=nuvela&pushNotifications=false';

// In the second row the first `lang` takes the new value in its place and the later one
// disappears. The id is encoded twice: `a b/` becomes `a%20b%2F`, then `a%2520b%252F` in the
// query.
it.each([
  ['https://a.test', undefined, `https://a.test/?${visit}&lang=de&${looks}`],
  ['https://a.test/?lang=ru&x=1&lang=uk#top', 'a-1', `https://a.test/?lang=de&x=1&${visit}&${looks}&refId=a-1#top`],
  ['https://a.test', 'a b/', `https://a.test/?${visit}&lang=de&${looks}&refId=a%2520b%252F`],
  ['a.test', 'a', 'a.test'],
])('the browser opens %s, reached by %s', (url, refId, address) =>
  expect(browserPageAddress(url, context, refId)).toBe(address),
);

it.each([`${settings.GOOGLE_SEARCH_URL}/search?q=a`, `${settings.DUCKDUCKGO_URL}/?q=a`])(
  'the search page %s is told all but whose wallet it is',
  (url) =>
    expect(browserPageAddress(url, context)).toBe(`${url}&${visit.slice(visit.indexOf('utm'))}&lang=de&${looks}`),
);

// `null` stands for a page still at the address it was opened with. There `lang=ru` comes back in
// place of `de`, while on b.test `lang=fr` stays, as it isn't the value that was told. `q=a%20b`
// keeps its form because no parameter is touched; a change would write the query anew.
it.each([
  ['https://a.test/', null, 'https://a.test/'],
  ['https://a.test/?lang=ru&x=1&x=2&ref=quillon', null, 'https://a.test/?lang=ru&x=1&x=2&ref=quillon'],
  [
    'https://a.test/',
    'https://b.test/?address=EQ-_&lang=fr&ref=me&id=7#top',
    'https://b.test/?lang=fr&ref=me&id=7#top',
  ],
  ['https://a.test/', 'https://b.test/?q=a%20b&lang=fr', 'https://b.test/?q=a%20b&lang=fr'],
  ['https://a.test/', 'about:blank', 'about:blank'],
])('opened at %s and now at %s, a page is shared as %s', (url, current, shared) => {
  const opened = browserPageAddress(url, context, 'a b/');
  expect(addressToShare(current ?? opened, url, opened)).toBe(shared);
});

it('adds nothing without a wallet', () =>
  expect(browserPageAddress('https://a.test', { ...context, address: undefined })).toBe('https://a.test'));

it("tells a service's page less", () =>
  expect(servicePageAddress('https://a.test', context)).toBe(
    `https://a.test/?${visit}&lang=de&currency=EUR&themeStyle=dark&pushNotifications=false`,
  ));
