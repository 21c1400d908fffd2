/*
 * Checks how a URL's domain is read and which targets a page may open in its own view. The list of
 * allowed domains joins built-in entries with those that the service publishes. Tests put the
 * latter straight into the query cache, and they are removed after each test so that none reaches
 * the next.
 */
import { afterEach, expect, test } from 'vitest';
import { getAllowedDomains, protectNavigation } from '@/screens/webview/data/allowedDomains';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { extractDomain, isSafeDomain } from './domains';

const publish = (...domains: string[]) => queryClient.setQueryData(queries.allowedDomains(), { domains });
afterEach(() => queryClient.removeQueries({ queryKey: queries.allowedDomains() }));

// A port belongs to the domain, while what stands before an "@" does not. Schemes other than http
// and https give an empty text.
test.each([
  ['https://App.Example/path?x=1', 'app.example'],
  ['http://app.example:8443', 'app.example:8443'],
  ['https://bank.example@evil.example', 'evil.example'],
  ['about:blank', ''],
  ['tg://resolve?domain=a', ''],
  ['javascript://app.example/%0Aalert(1)', ''],
])('the domain of %s is "%s"', (url, domain) => {
  expect(extractDomain(url)).toBe(domain);
});

test('a text that is no URL has no domain', () => {
  expect(() => protectNavigation('site.example', 'https://site.example')).toThrow();
});

// A page may lead to subdomains of its own host on the same port. Otherwise the list decides:
// "exact.example" covers that host alone, while ".wide.example" covers itself and subdomains at
// any depth, but not "worldwide.example".
test.each([
  ['https://site.example', 'https://app.site.example', true],
  ['https://site.example', 'https://site.example/other', false],
  ['https://site.example', 'https://site.example.evil', false],
  ['https://site.example', 'https://othersite.example', false],
  ['https://site.example:8443', 'https://app.site.example:8443', true],
  ['https://site.example:8443', 'https://app.site.example', false],
  ['https://site.example', 'javascript://app.site.example', false],
  ['about:blank', 'https://exact.example', false],
  ['https://site.example', 'https://exact.example', true],
  ['https://site.example', 'https://x.exact.example', false],
  ['https://site.example', 'https://wide.example', true],
  ['https://site.example', 'https://x.y.wide.example', true],
  ['https://site.example', 'https://worldwide.example', false],
  ['https://site.example', 'https://api.identity.test', true],
])('a page at %s stays in its view for %s: %s', (page, target, stays) => {
  // The empty entry must match nothing, not even for about:blank, whose domain is empty too.
  publish('exact.example', '.wide.example', '');
  expect(protectNavigation(target, page)).toBe(stays);
});

test("the service's entries follow the built-in ones, each once", () => {
  const builtIn = getAllowedDomains().domains;
  expect(builtIn).toHaveLength(22);
  // One entry repeats a built-in one and another comes twice, so just one is added.
  publish('new.example', builtIn[3]!, 'new.example');
  expect(getAllowedDomains().domains).toEqual([...builtIn, 'new.example']);
});

test('a safe domain takes in its subdomains and nothing else', () => {
  // "notquillon.test" ends in the same letters but lacks the dot that marks a subdomain.
  const hosts = ['quillon.test', 'a.quillon.test', 'notquillon.test', 'quillon.test.evil', 'test', ''];
  expect(hosts.filter(isSafeDomain)).toEqual(['quillon.test', 'a.quillon.test']);
});
