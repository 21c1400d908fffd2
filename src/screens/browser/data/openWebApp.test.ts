/*
 * Checks which address `openWebApp` hands to the navigation and which domain it puts in the
 * header, or that it opens nothing.
 */
import { expect, test } from 'vitest';
import { openWebApp } from './openWebApp';

test.each([
  ['https://Shop.example/a', 'https://Shop.example/a', 'shop.example'],
  ['Shop.example/a', 'https://shop.example/a', 'shop.example'],
  ['shop.example:8443', 'https://shop.example:8443/', 'shop.example:8443'],
  ['javascript://a.test/%0aalert(1)', undefined, undefined],
  ['javascript:alert(1)', undefined, undefined],
  ['', undefined, undefined],
])('the app %s opens %s', (url, opened, domain) => {
  const pages: object[] = [];
  openWebApp({ navigateDAppWebView: (page) => void pages.push(page) }, { url });
  const page = { url: opened, header: { title: { params: { domain } } } };
  // Only the fields named in `page` are compared, but the number of pages must match, so an empty
  // list proves that nothing was opened.
  expect(pages).toMatchObject(opened ? [page] : []);
});
